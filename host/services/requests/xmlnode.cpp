/*
 * Turns XML text into a tree by recursive descent over a QXmlStreamReader, and searches that tree
 * depth first. Bytes from a file go through XmlFileAsUtf8 first, since Read takes UTF-8. An error
 * met anywhere makes Read return nothing rather than part of a tree.
 */
#include "host/services/requests/xmlnode.h"

#include <QStringDecoder>
#include <QXmlStreamReader>

namespace {

// Limits the recursion. The root has depth 1, so an element at depth 101 raises an error, which
// ends the loops and makes Read fail.
constexpr int kDeepest = 100;

// The reader stands on the start of the element, and is left on its end.
XmlNode ReadElement(QXmlStreamReader& reader, int depth) {
    XmlNode node;
    node.name = reader.qualifiedName().toString().toStdString();
    for (const QXmlStreamAttribute& attribute : reader.attributes())
        node.attributes[attribute.qualifiedName().toString().toStdString()] =
            attribute.value().toString().toStdString();
    if (depth > kDeepest) reader.raiseError();
    while (!reader.atEnd() && reader.readNext() != QXmlStreamReader::EndElement) {
        if (reader.isStartElement()) node.children.push_back(ReadElement(reader, depth + 1));
        // Pieces split by a comment or an entity are joined; what follows the first child is left
        // out.
        if (reader.isCharacters() && node.children.empty() && (node.text || !reader.isWhitespace()))
            node.text = node.text.value_or("") + reader.text().toString().toStdString();
    }
    return node;
}

}  // namespace

std::optional<XmlNode> XmlNode::Read(const std::string& text) {
    QXmlStreamReader reader(QString::fromStdString(text));
    reader.setNamespaceProcessing(false);
    if (!reader.readNextStartElement()) return std::nullopt;
    XmlNode root = ReadElement(reader, 1);
    while (!reader.atEnd()) reader.readNext();
    // The loop above has read past the root, so that junk after it counts as an error too.
    return reader.hasError() ? std::nullopt : std::optional(std::move(root));
}

const XmlNode* XmlNode::FindFirst(std::string_view wanted) const {
    if (name == wanted) return this;
    for (const XmlNode& child : children) {
        if (const XmlNode* found = child.FindFirst(wanted)) return found;
    }
    return nullptr;
}

std::string XmlFileAsUtf8(std::string_view bytes) {
    const QByteArrayView content(bytes.data(), qsizetype(bytes.size()));
    QStringDecoder decode(QStringConverter::encodingForData(content, u'<').value_or(QStringConverter::Utf8));
    // The decoder does its work as the result becomes a QString, so hasError must be asked after
    // this line.
    const QString text = decode(content);
    return (decode.hasError() ? QString::fromLatin1(content) : text).toStdString();
}
