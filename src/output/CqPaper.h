#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "foundation/CqSize.h"
#include "serialization/CqJsonObject.h"

#include <string>
#include <vector>

/// The sheet that a diagram is printed on: a name, a size and an orientation.
///
/// A sheet is measured either in centimetres, as it stands in portrait, or in
/// pixels at 150 dots per inch. Only the centimetres follow the orientation.
class CQ_API CqPaper : public CqJsonObject
{
public:
    CqPaper() = default;
    /// A supported paper; any other name gives a sheet without size.
    explicit CqPaper(const std::string& name);
    CqPaper(const std::string& name, CqPaperOrientation orientation);
    CqPaper(const std::string& name, CqDoubleSize sizeInCM, CqPaperOrientation orientation);
    /// With a `size` other than {0, 0} the sheet counts as measured in pixels.
    CqPaper(const std::string& name, CqDoubleSize sizeInCM, CqSize size, CqPaperOrientation orientation);

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    std::string getName() const { return m_name; }
    CqPaperOrientation getPaperOrientation() const { return m_paperOrientation; }
    void setPaperOrientation(CqPaperOrientation orientation) { m_paperOrientation = orientation; }

    // Sizes, as the sheet lies.

    CqSize getSize() const; ///< in pixels
    CqSize getDrawableSize() const { return getSize(); }
    CqDoubleSize getSizeInCM() const;
    CqDoubleSize getSizeInInch() const;

    void setSize(CqSize size);
    void setSizeInCM(CqDoubleSize size);
    void setSizeInInch(CqDoubleSize size);

    /// Whether it has any size.
    bool isValid() const;
    /// Sizes in centimetres compare within `cqTolerance`.
    bool operator==(const CqPaper& other) const;

    /// For hosts; both do nothing and return 0.
    int load() { return 0; }
    int save() { return 0; }

    /// The names that the constructors know, in the order in which users see them.
    static std::vector<std::string> obtainSupportedNames();

private:
    bool isMeasuredInPixels() const { return m_size != CqSize(); }

    std::string m_name;
    CqDoubleSize m_sizeInCMAndPortrait;
    CqSize m_size;
    CqPaperOrientation m_paperOrientation = CqPaperOrientation::Portrait;
};
