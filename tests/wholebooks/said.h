#pragma once
// What a window says at the click that records it. The document must say the same when it is opened again,
// and the stock be what was counted. No window is known here, and nothing reckoned.

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct FormWinTag;

class Said {
  public:
    explicit Said(FormWinTag* window);
    // What the document says otherwise that stands in this window now; a line for each.
    std::string Contradicted(FormWinTag* opened) const;
    std::string ContradictedByStock(uint32_t master) const;

  private:
    struct Cell {
        std::string text;
        bool isMoney = false;
    };
    using Row = std::map<int16_t, Cell>;  // by column
    static std::string TextOf(const Row& row);
    static bool IsSame(const std::vector<Row>& stored, const Row& row, const Row& said);

    int32_t m_layout;
    std::map<int16_t, std::pair<std::string, std::string>> m_fields;  // label and value
    std::map<int16_t, std::vector<Row>> m_tables;
    std::multimap<std::string, std::string> m_counted;  // by item
};
