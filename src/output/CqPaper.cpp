#include "output/CqPaper.h"

#include "foundation/CqRounding.h"

#include <algorithm>
#include <iterator>

namespace
{

constexpr double cmPerInch = 2.54;
constexpr double dotsPerInch = 150.0;

constexpr struct
{
    const char* name;
    CqDoubleSize sizeInCM;
} supportedPapers[] = {
    {"Letter", {21.6, 27.9}}, {"A1", {59.4, 84.1}}, {"A2", {42.0, 59.4}},  {"A3", {29.7, 42.0}},
    {"A4", {21.0, 29.7}},     {"A5", {14.8, 21.0}}, {"B1", {70.7, 100.0}}, {"B2", {50.0, 70.7}},
    {"B3", {35.3, 50.0}},     {"B4", {25.0, 35.3}}, {"B5", {17.6, 25.0}},
};

CqDoubleSize supportedSize(const std::string& name)
{
    const auto paper = std::ranges::find(supportedPapers, name, [](const auto& row) { return row.name; });
    return paper == std::end(supportedPapers) ? CqDoubleSize() : paper->sizeInCM;
}

CqDoubleSize pixelsToCM(CqSize size)
{
    return {size.width / dotsPerInch * cmPerInch, size.height / dotsPerInch * cmPerInch};
}

int cmToPixels(double length)
{
    return cqFloorToInt(length / cmPerInch * dotsPerInch);
}

} // namespace

CqPaper::CqPaper(const std::string& name) : CqPaper(name, CqPaperOrientation::Portrait) {}

CqPaper::CqPaper(const std::string& name, CqPaperOrientation orientation)
    : CqPaper(name, supportedSize(name), orientation)
{
}

CqPaper::CqPaper(const std::string& name, CqDoubleSize sizeInCM, CqPaperOrientation orientation)
    : CqPaper(name, sizeInCM, CqSize(), orientation)
{
}

CqPaper::CqPaper(const std::string& name, CqDoubleSize sizeInCM, CqSize size, CqPaperOrientation orientation)
    : m_name(name), m_sizeInCMAndPortrait(sizeInCM), m_size(size), m_paperOrientation(orientation)
{
}

std::vector<std::string> CqPaper::obtainSupportedNames()
{
    std::vector<std::string> names;
    std::ranges::transform(supportedPapers, std::back_inserter(names),
                           [](const auto& row) { return row.name; });
    return names;
}

void CqPaper::customSerialize()
{
    serializeString("m_name", m_name);
    serializeDouble("m_sizeInCMAndPortrait.width", m_sizeInCMAndPortrait.width);
    serializeDouble("m_sizeInCMAndPortrait.height", m_sizeInCMAndPortrait.height);
    serializeCqSize("m_size", m_size);
    serializeEnum("m_paperOrientation", m_paperOrientation);
}

std::string CqPaper::customSerializeTypeID()
{
    return "CqPaper";
}

bool CqPaper::customDeserialize()
{
    bool isComplete = deserializeString("m_name", m_name);
    isComplete &= deserializeDouble("m_sizeInCMAndPortrait.width", m_sizeInCMAndPortrait.width);
    isComplete &= deserializeDouble("m_sizeInCMAndPortrait.height", m_sizeInCMAndPortrait.height);
    const bool hasSize = deserializeCqSize("m_size", m_size);
    if (hasSize && isMeasuredInPixels())
        m_sizeInCMAndPortrait = pixelsToCM(m_size);
    isComplete &= hasSize;
    isComplete &= deserializeEnum("m_paperOrientation", m_paperOrientation);
    return isComplete;
}

CqSize CqPaper::getSize() const
{
    if (isMeasuredInPixels())
        return m_size;
    const CqDoubleSize size = getSizeInCM();
    return {cmToPixels(size.width), cmToPixels(size.height)};
}

CqDoubleSize CqPaper::getSizeInCM() const
{
    if (isMeasuredInPixels())
        return pixelsToCM(m_size);
    const auto [width, height] = m_sizeInCMAndPortrait;
    return m_paperOrientation == CqPaperOrientation::Landscape ? CqDoubleSize(height, width)
                                                               : CqDoubleSize(width, height);
}

CqDoubleSize CqPaper::getSizeInInch() const
{
    const CqDoubleSize size = getSizeInCM();
    return {size.width / cmPerInch, size.height / cmPerInch};
}

void CqPaper::setSize(CqSize size)
{
    m_size = size;
    m_sizeInCMAndPortrait = pixelsToCM(size);
}

void CqPaper::setSizeInCM(CqDoubleSize size)
{
    m_size = CqSize();
    m_sizeInCMAndPortrait = size;
}

void CqPaper::setSizeInInch(CqDoubleSize size)
{
    setSizeInCM({size.width * cmPerInch, size.height * cmPerInch});
}

bool CqPaper::isValid() const
{
    return isMeasuredInPixels() || m_sizeInCMAndPortrait != CqDoubleSize();
}

bool CqPaper::operator==(const CqPaper& other) const
{
    return m_name == other.m_name && m_sizeInCMAndPortrait == other.m_sizeInCMAndPortrait
        && m_size == other.m_size && m_paperOrientation == other.m_paperOrientation;
}
