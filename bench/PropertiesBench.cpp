/*
 * Compares reaching one member by its key path with writing a whole object of 60 members. Settings
 * writes and reads its three arrays under the same generated keys, in turn a number, a text and a
 * colour, and `often` repeats a task 2,000 times to make one run.
 */
#include "Bench.h"

#include "properties/CqPropertyAccessor.h"
#include "serialization/CqFields.h"

#include <array>

namespace
{

/// An object with as many settings as a chart has.
class Settings : public CqJsonObject, public CqPropertyAccessor
{
public:
    Settings() : CqPropertyAccessor(this) {}

    void customSerialize() override
    {
        for (std::size_t i = 0; i < count; ++i) {
            serializeInt64(keys()[i * 3], m_numbers[i]);
            serializeString(keys()[i * 3 + 1], m_texts[i]);
            serializeCqColor(keys()[i * 3 + 2], m_colors[i]);
        }
    }
    std::string customSerializeTypeID() override { return "Settings"; }
    bool customDeserialize() override
    {
        bool isComplete = true;
        for (std::size_t i = 0; i < count; ++i) {
            // `&=` does not short-circuit, so the remaining members are still read after one of
            // them fails.
            isComplete &= deserializeInt64(keys()[i * 3], m_numbers[i]);
            isComplete &= deserializeString(keys()[i * 3 + 1], m_texts[i]);
            isComplete &= deserializeCqColor(keys()[i * 3 + 2], m_colors[i]);
        }
        return isComplete;
    }

private:
    static constexpr std::size_t count = 20; ///< of each kind: 60 members

    static const std::array<std::string, count * 3>& keys()
    {
        // Built on the first call and kept, so that later reads and writes do not spend their time
        // on making strings.
        static const auto names = [] {
            std::array<std::string, count * 3> made;
            for (std::size_t i = 0; i < made.size(); ++i)
                made[i] = "m_settingNumber" + std::to_string(i);
            return made;
        }();
        return names;
    }

    std::array<int, count> m_numbers{};
    std::array<std::string, count> m_texts;
    std::array<CqColor, count> m_colors;
};

template<class Work>
std::function<void()> often(Work work)
{
    // The work itself is copied into the returned function, but what it captured by reference is
    // not: `settings` has to outlive the runs.
    return [work] {
        for (int i = 0; i < 2000; ++i)
            work();
    };
}

} // namespace

void benchProperties()
{
    Settings settings;
    const auto writeWhole = often([&] { settings.obtainJsonString(); });
    measure({"one of 60 members read by key path, beside all written", often([&] {
                 // Key 30 is 10 * 3 + 0 and so belongs to m_numbers[10], which is why an int
                 // receives it.
                 int value = 0;
                 settings.obtainValue("m_settingNumber30", value);
             }),
             writeWhole, 0.33});
    measure({"one of 60 members written by key path, beside all written",
             often([&] { settings.updateValue("m_settingNumber30", 5); }), writeWhole, 0.33});
    settings.propertyChanged(false);
}
