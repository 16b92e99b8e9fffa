#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqFixedInt64.h"
#include "properties/CqPropertyCell.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

// The types of properties, in the order in which their overloads stand in the
// class. The order is binary interface.

#define CQ_EACH_VALUE_TYPE(DECLARE) \
    DECLARE(CqHintInfo)             \
    DECLARE(CqTextProperty)         \
    DECLARE(CqFont)                 \
    DECLARE(CqColor)                \
    DECLARE(CqRect)                 \
    DECLARE(CqSize)                 \
    DECLARE(CqPoint)                \
    DECLARE(double)                 \
    DECLARE(unsigned long long)     \
    DECLARE(long long)              \
    DECLARE(unsigned int)           \
    DECLARE(int)                    \
    DECLARE(std::string)            \
    DECLARE(bool)

#define CQ_EACH_ENUM_TYPE(DECLARE) \
    DECLARE(CqSymbolStyle)         \
    DECLARE(CqArrangement)         \
    DECLARE(CqHintPosition)        \
    DECLARE(CqPosition)            \
    DECLARE(CqAlign)               \
    DECLARE(CqTextOption)          \
    DECLARE(CqRectEdge)

// Operations that carry the type in their names stand the other way round.

#define CQ_EACH_ENUM_NAME(DECLARE) \
    DECLARE(CqRectEdge)            \
    DECLARE(CqTextOption)          \
    DECLARE(CqAlign)               \
    DECLARE(CqPosition)            \
    DECLARE(CqHintPosition)        \
    DECLARE(CqArrangement)         \
    DECLARE(CqSymbolStyle)

#define CQ_EACH_CLEARED_NAME(DECLARE) \
    DECLARE(Bool)                     \
    DECLARE(String)                   \
    DECLARE(Int)                      \
    DECLARE(UInt)                     \
    DECLARE(Int64)                    \
    DECLARE(UInt64)                   \
    DECLARE(Double)

#define CQ_EACH_COUNTED_NAME(DECLARE) \
    CQ_EACH_CLEARED_NAME(DECLARE)     \
    DECLARE(CqPoint)                  \
    DECLARE(CqSize)                   \
    DECLARE(CqRect)                   \
    DECLARE(CqColor)                  \
    DECLARE(CqFont)                   \
    DECLARE(CqTextProperty)           \
    DECLARE(CqHintInfo)               \
    CQ_EACH_ENUM_NAME(DECLARE)

/// Reads and writes the stored properties of an object by name, whatever its
/// class.
///
/// A key is the path of member names in the object's JSON text, joined by dots:
/// `m_showTitle`, `m_titleFontColor.R`. A path goes into value types, not into
/// other objects: `obtainObject` gives those, and they have accessors of their
/// own. A dot at the end changes nothing for the object; an empty name between
/// dots names nothing. A decimal number has the key `m_gridLineOpacity`, although
/// the text holds it one level below, under a name that ends in `_VALUE_`. A whole
/// number may be written with either type, but is read only with its own.
///
/// Values travel as JSON text, so a write takes the same way as loading the
/// object: only what the text names changes, through the object's own setters.
/// Writes collect in a batch: `markOldProperty`, the writes, `propertyChanged`.
///
/// A class mixes this in beside `CqJsonObject` and passes itself as the target.
/// Its copies are then their own targets too; it needs nothing for that, so the
/// default copy operations are right.
class CQ_API CqPropertyAccessor
{
public:
    using Targets = std::set<CqJsonObject*>;
    /// Gets the keys written since the last time, the object's properties text
    /// before them, and the JSON text of each write.
    using PropertyChangedHandler =
        std::function<void(const std::vector<std::string>& keys, const std::string& oldProperty,
                           const std::vector<std::string>& jsons)>;

    /// What carries a value to the target and back.
    template<class T>
    using CqPropertyAccessorObject = CqPropertyCell<T>;
    template<class E>
    using CqPropertyAccessorEnumObject = CqPropertyCell<E>;

    /// The target is not owned and must outlive the accessor's use.
    CqPropertyAccessor(CqJsonObject* target);
    /// The copy has the same target; but where the source is its own target, an
    /// object that is copied whole becomes its own one.
    CqPropertyAccessor(const CqPropertyAccessor& other);
    CqPropertyAccessor& operator=(const CqPropertyAccessor& other);
    virtual ~CqPropertyAccessor();

    CqJsonObject* getTargetJsonObject() const;
    virtual void setTargetJsonObject(CqJsonObject* target);

    /// Further objects that get each write after the target. Not owned; they may die at any time.
    Targets getExtraTargetJsonObjectsForUpdate() const { return m_extraTargetJsonObjectsForUpdate; }
    virtual void setExtraTargetJsonObjectsForUpdate(Targets targets);

    /// For exactly these keys, other objects get the write instead of the extra
    /// targets; none when the set is empty.
    std::map<std::string, Targets> getPropertiesForTargetJsonObjectsToUpdate() const
    {
        return m_propertiesForTargetJsonObjectsToUpdate;
    }
    virtual void setPropertiesForTargetJsonObjectsToUpdate(const std::map<std::string, Targets>& targets);

    // The batch.

    /// Keeps the target's properties text for the handler. Only the first call
    /// since the last `propertyChanged` counts.
    virtual void markOldProperty();
    /// Ends the batch. The handler runs only when `notify` is true, then also
    /// for an empty batch; what it writes belongs to the next one.
    virtual void propertyChanged(bool notify);

    /// Replaces the one handler; an empty one removes it.
    void registerPropertyChangedHandler(PropertyChangedHandler handler);
    bool hasRegisteredPropertyChangedHandler() const { return static_cast<bool>(m_propertyChangedHandler); }

    // Reading. False, and the last value argument stays, when the target has no
    // such member, or one of another kind. Each read asks the target anew.

#define CQ_DECLARE(T) virtual bool obtainValue(const std::string& key, T& value);
    CQ_EACH_VALUE_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

#define CQ_DECLARE(E) virtual bool obtainEnum(const std::string& key, E& value);
    CQ_EACH_ENUM_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

    /// `obtainCqAlignString` and so on: the name of the value.
#define CQ_DECLARE(E) virtual bool obtain##E##String(const std::string& key, std::string& name);
    CQ_EACH_ENUM_NAME(CQ_DECLARE)
#undef CQ_DECLARE

    /// The object that a member owns or refers to; it stays the target's. A
    /// member that owns none gives true and null, an empty reference false.
    virtual bool obtainObject(const std::string& key, CqJsonObject** object);

    // Reading one element of a vector. Elements that can't be read don't count.

#define CQ_DECLARE(T) virtual bool obtainVectorValue(const std::string& key, T& value, int index);
    CQ_EACH_VALUE_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

#define CQ_DECLARE(E) virtual bool obtainVectorEnum(const std::string& key, E& value, int index);
    CQ_EACH_ENUM_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

#define CQ_DECLARE(E) \
    virtual bool obtainVector##E##String(const std::string& key, std::string& name, int index);
    CQ_EACH_ENUM_NAME(CQ_DECLARE)
#undef CQ_DECLARE

    // Writing. What the target can't use changes nothing in it, but stands in
    // the batch like every write.

#define CQ_DECLARE(T) virtual void updateValue(const std::string& key, T value);
    CQ_EACH_VALUE_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

#define CQ_DECLARE(E) virtual void updateEnum(const std::string& key, E value);
    CQ_EACH_ENUM_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

    /// An unknown name does nothing at all.
#define CQ_DECLARE(E) virtual void update##E##String(const std::string& key, std::string name);
    CQ_EACH_ENUM_NAME(CQ_DECLARE)
#undef CQ_DECLARE

    // Writing one element of a vector. An index outside it appends the value.
    // Within a batch each write starts from the vector that the last one left.

#define CQ_DECLARE(T) virtual void updateVectorValue(const std::string& key, T value, int index);
    CQ_EACH_VALUE_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

    // The same for `std::int64_t` and `std::uint64_t`.

    template<CqFixedInt64 T>
    bool obtainValue(const std::string& key, T& value)
    {
        return cqReadAsLongLong(value, [&](auto& number) { return obtainValue(key, number); });
    }
    template<CqFixedInt64 T>
    bool obtainVectorValue(const std::string& key, T& value, int index)
    {
        return cqReadAsLongLong(value, [&](auto& number) { return obtainVectorValue(key, number, index); });
    }
    template<CqFixedInt64 T>
    void updateValue(const std::string& key, T value)
    {
        updateValue(key, cqToLongLong(value));
    }
    template<CqFixedInt64 T>
    void updateVectorValue(const std::string& key, T value, int index)
    {
        updateVectorValue(key, cqToLongLong(value), index);
    }

    // For string literals, which would count as a bool otherwise. Null does nothing.

    void updateValue(const std::string& key, const char* value)
    {
        if (value)
            updateValue(key, std::string(value));
    }
    void updateVectorValue(const std::string& key, const char* value, int index)
    {
        if (value)
            updateVectorValue(key, std::string(value), index);
    }

#define CQ_DECLARE(E) virtual void updateVectorEnum(const std::string& key, E value, int index);
    CQ_EACH_ENUM_TYPE(CQ_DECLARE)
#undef CQ_DECLARE

#define CQ_DECLARE(E) \
    virtual void updateVector##E##String(const std::string& key, std::string name, int index);
    CQ_EACH_ENUM_NAME(CQ_DECLARE)
#undef CQ_DECLARE

    /// `clearVectorInt` and so on empty a vector.
#define CQ_DECLARE(Name) virtual void clearVector##Name(const std::string& key);
    CQ_EACH_CLEARED_NAME(CQ_DECLARE)
#undef CQ_DECLARE

    /// `obtainIntVectorCount` and so on: how many elements can be read; 0 also
    /// when there is no such vector.
#define CQ_DECLARE(Name) virtual int obtain##Name##VectorCount(const std::string& key);
    CQ_EACH_COUNTED_NAME(CQ_DECLARE)
#undef CQ_DECLARE

private:
    // The bodies of all the above, one for each family.

    template<class T>
    bool obtainValueImpl(const std::string& key, T& value, int index, bool isArray);
    template<class T>
    int obtainVectorCountImpl(const std::string& key);
    template<class T>
    void updateValueImpl(const std::string& key, T value);
    template<class T>
    void updateVectorValueImpl(const std::string& key, T value, int index);
    template<class T>
    void clearVectorImpl(const std::string& key);

    using LivingTargets = std::vector<CqAlive<CqJsonObject>>;

    void obtainKeyPath(const std::string& key, std::vector<std::string>& pieces) const;
    const LivingTargets& obtainExtraTargetJsonObjectsForUpdate(const std::string& key) const;
    template<class T>
    CqPropertyCell<T> makeCell(const std::string& key, bool isArray) const;
    template<class T>
    void readTarget(CqPropertyCell<T>& cell) const;
    void updateTargets(const std::string& key, CqJsonObject& cell, bool isVector);
    bool forgetReplacedVectors(const CqJsonObject& target);

    CqJsonObject* m_targetJsonObject;
    Targets m_extraTargetJsonObjectsForUpdate;
    std::map<std::string, Targets> m_propertiesForTargetJsonObjectsToUpdate;
    std::string m_oldProperty; ///< empty: not marked
    std::vector<std::string> m_changedPropertyJsons;
    std::map<std::string, std::string> m_vectorJsonCache; ///< vectors as this batch left them
    PropertyChangedHandler m_propertyChangedHandler;
    std::vector<std::string> m_changedPropertyKeys;
    bool m_isCopyOfOwnTarget = false; ///< then the target is found when it is asked for
    unsigned m_textsRead = 0;         ///< into the target, when `m_vectorJsonCache` was last used
    // The two sets of targets, to know later which of them still live.
    LivingTargets m_livingExtraTargets;
    std::map<std::string, LivingTargets> m_livingTargetsOfKeys;
};

#undef CQ_EACH_VALUE_TYPE
#undef CQ_EACH_ENUM_TYPE
#undef CQ_EACH_ENUM_NAME
#undef CQ_EACH_CLEARED_NAME
#undef CQ_EACH_COUNTED_NAME
