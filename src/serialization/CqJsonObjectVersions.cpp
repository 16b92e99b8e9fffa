#include "foundation/CqText.h"
#include "serialization/CqJsonObject.h"

namespace
{

// Newer minor versions of a class are read, whatever their number; this one is
// above them all.
const std::string lastMinor = "9999";

std::string upToDot(const std::string& version)
{
    return version.substr(0, version.find('.'));
}

std::string behindDot(const std::string& version)
{
    const std::size_t dot = version.find('.');
    return dot == std::string::npos ? std::string() : version.substr(dot + 1);
}

} // namespace

std::string CqJsonObject::customSerializeVersion()
{
    return {};
}

/// Takes over the version of the text, where it has one, and closes the object
/// for good when the text is too new for its class.
void CqJsonObject::checkObjectVersionCompatibility()
{
    deserializeObjectVersion(m_readVersion);
    const std::string version = customSerializeVersion();
    if (!version.empty() && isDeserializingObjectVersionGT(upToDot(version), lastMinor))
        m_isCompatible = false;
}

bool CqJsonObject::isDeserializingObjectVersionLT(const std::string& major, const std::string& minor) const
{
    return m_readVersion.empty() || cqIsVersionLT(m_readVersion, major, minor);
}

bool CqJsonObject::isDeserializingObjectVersionGE(const std::string& major, const std::string& minor) const
{
    return !isDeserializingObjectVersionLT(major, minor);
}

bool CqJsonObject::isDeserializingObjectVersionGT(const std::string& major, const std::string& minor) const
{
    return !m_readVersion.empty()
        && cqIsVersionLT(major + "." + minor, upToDot(m_readVersion), behindDot(m_readVersion));
}

bool CqJsonObject::isDeserializingObjectVersionLE(const std::string& major, const std::string& minor) const
{
    return !isDeserializingObjectVersionGT(major, minor);
}
