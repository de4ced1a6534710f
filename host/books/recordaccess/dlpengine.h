#pragma once
// Rules that let a user see only some records of a list, and only the transactions of these. There are none
// here, so everybody sees everything, until somebody hands in his own.

#include <cstdint>

class RecordAccessRules {
  public:
    virtual ~RecordAccessRules() = default;
    virtual bool CoversList(int16_t listType) const = 0;
    virtual bool MaySee(int32_t recNum) const = 0;  // a record of such a list
};

class DLPEngine {
  public:
    static bool IsDLPApplicable() { return s_rules != nullptr; }
    static bool IsDLPApplicable(int16_t listType) { return s_rules && s_rules->CoversList(listType); }
    static bool IsAccessAllowed(int32_t, int32_t recNum, int32_t) {
        return !s_rules || s_rules->MaySee(recNum);
    }
    static void SetRules(const RecordAccessRules* rules) { s_rules = rules; }  // null: none any more

  private:
    static inline const RecordAccessRules* s_rules = nullptr;
};

inline bool DataPermissionAvailable(int16_t, int32_t recNum, int32_t, int32_t) {
    return DLPEngine::IsAccessAllowed(0, recNum, 0);
}
