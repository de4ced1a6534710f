#pragma once
// An XML document as a tree of its elements. Nothing outside the text is ever read for it.

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct XmlNode {
    static std::optional<XmlNode> Read(const std::string& text);  // its root; none: it is not well-formed

    const XmlNode* FindFirst(std::string_view wanted) const;  // itself or below, in the order of the text

    std::string name;
    std::map<std::string, std::string> attributes;
    std::optional<std::string> text;  // when that is the first thing in it
    std::vector<XmlNode> children;
};

std::string XmlFileAsUtf8(std::string_view bytes);  // Latin-1 and UTF-16 are told by what they look like
