/*
 * Walks the node tree depth first and writes one line per node into a shared stream, taking each
 * node's text from a small JSON export of that node.
 */
#include "scene/CqTreePrinter.h"

#include "scene/CqObject.h"
#include "serialization/CqJsonParserEngine.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <sstream>

namespace
{

/// In quotes and on one line, or nothing. Asked through the node's own JSON text:
/// the classes that have a text are none of this folder's business.
std::string textOf(CqObject& node)
{
    std::string json =
        node.obtainJsonStringFromTemplate(CqJsonObjectUseCase::Properties, R"({"m_text":""})", false, false);
    rapidjson::Document document;
    cqParseJson(json, document);
    const auto text = document.FindMember("m_text");
    if (text == document.MemberEnd() || !text->value.IsString() || text->value.GetStringLength() == 0)
        return {};
    // Writing the value back as JSON adds the quotes and escapes line breaks, so a two-line text
    // comes out as "a\nb" and the node keeps to one line.
    rapidjson::StringBuffer quoted;
    rapidjson::Writer<rapidjson::StringBuffer> writer(quoted);
    text->value.Accept(writer);
    return quoted.GetString();
}

void print(CqObject& node, const std::string& indent, std::ostream& stream)
{
    const CqRect rect = node.getRect();
    stream << indent << node.customSerializeTypeID() << ' ' << rect.x << ' ' << rect.y << ' ' << rect.width
           << ' ' << rect.height;
    if (const std::string text = textOf(node); !text.empty())
        stream << ' ' << text;
    if (!node.getVisible())
        stream << " hidden";
    stream << '\n';
    // Runs below a hidden node too; a child is marked only by its own getVisible.
    for (CqObject* child : node.getChildren())
        print(*child, indent + "    ", stream);
}

} // namespace

std::string CqTreePrinter::print(CqObject& root)
{
    // Inside the class, the member `print` hides the free function, hence the `::`.
    std::ostringstream stream;
    ::print(root, {}, stream);
    return stream.str();
}
