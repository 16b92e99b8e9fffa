/*
 * Writes trees of objects to JSON and reads them back, beside RapidJSON doing the same with the
 * same text, and beside a tenth of the objects. Node is the tree's element: its table of fields
 * serves both directions, and NodeFactory makes the children while reading. Wide has no tree but
 * many keys, to show how writing scales with the members of a single object.
 */
#include "Bench.h"

#include "serialization/CqFields.h"

#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

namespace
{

/// A small object of a large tree.
class Node : public CqJsonObject
{
public:
    // A node owns its children, so deleting the root frees the whole tree, one level of recursion
    // for each level of depth.
    ~Node() override
    {
        for (Node* child : m_children)
            delete child;
    }

    static const CqFields<Node>& fields()
    {
        // One table for writing and reading keeps the two in step. It is built on first use and
        // shared by all nodes.
        static const CqFields<Node> rows{{"m_name", &Node::m_name},
                                         {"m_rect", &Node::m_rect},
                                         {"m_visible", &Node::m_visible},
                                         {"m_align", &Node::m_align},
                                         {"m_value", &Node::m_value}};
        return rows;
    }
    void customSerialize() override
    {
        fields().serialize(*this, *this);
        serializeObjectList("m_children", m_children);
    }
    std::string customSerializeTypeID() override { return "Node"; }
    bool customDeserialize() override
    {
        const bool isComplete = fields().deserialize(*this, *this);
        // The list is read before the earlier result is looked at; with the operands swapped, one
        // failed field would leave the children unread.
        return deserializeObjectList("m_children", m_children) && isComplete;
    }

    /// `fanOut` children on each of `depth` levels.
    void grow(int depth, int fanOut)
    {
        // Depth 5 with a fan-out of 10 gives 10 + 100 + ... + 100,000 = 111,110 nodes below the
        // root, and depth 4 gives 11,110.
        for (int i = 0; depth > 0 && i < fanOut; ++i) {
            m_children.push_back(new Node);
            m_children.back()->m_name = "node " + std::to_string(i);
            m_children.back()->m_value = i / 7.0;
            m_children.back()->grow(depth - 1, fanOut);
        }
    }

private:
    std::string m_name;
    CqRect m_rect{1, 2, 30, 40};
    bool m_visible = true;
    CqAlign m_align = CqAlign::Custom;
    double m_value = 0.0;
    std::vector<Node*> m_children;
};

class NodeFactory : public CqJsonObjectFactory
{
protected:
    // The type name is not looked at, since the tree contains nothing but nodes.
    CqJsonObject* customCreate(const std::string&) override { return new Node; }
};

/// A chart writes hundreds of values.
class Wide : public CqJsonObject
{
public:
    explicit Wide(int count)
    {
        // Keys are made here, so that a measured run writes them without building them.
        for (int i = 0; i < count; ++i)
            m_keys.push_back("m_value" + std::to_string(i));
    }
    void customSerialize() override
    {
        for (const std::string& key : m_keys)
            serializeBool(key, true);
    }
    std::string customSerializeTypeID() override { return "Wide"; }
    bool customDeserialize() override { return true; }

private:
    std::vector<std::string> m_keys;
};

void readAndWrite(Node& source)
{
    const std::string text = source.obtainJsonString();
    // Local to the call, so a run also includes destroying the tree that was read.
    Node copy;
    NodeFactory factory;
    copy.loadJsonString(text, &factory);
}

/// The same text through RapidJSON alone.
void parseAndWrite(const std::string& text)
{
    rapidjson::Document document;
    // Full precision matters for values such as 1 / 7.0, whose decimals run to the end of a
    // double.
    document.Parse<rapidjson::kParseFullPrecisionFlag>(text.c_str());
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
}

} // namespace

void benchTexts()
{
    Node large;
    large.grow(5, 10);
    const std::string text = large.obtainJsonString();
    measure({"111,111 objects written and read, beside RapidJSON", [&] { readAndWrite(large); },
             [&] { parseAndWrite(text); }, 2.0});

    Node small;
    small.grow(4, 10);
    measure({"the same, beside a tenth of the objects", [&] { readAndWrite(large); },
             [&] { readAndWrite(small); }, 11.0});

    Wide few(200);
    Wide many(2000);
    measure({"write an object with 2,000 keys, beside a tenth of them", [&] { many.obtainJsonString(); },
             [&] { few.obtainJsonString(); }, 11.0});
}
