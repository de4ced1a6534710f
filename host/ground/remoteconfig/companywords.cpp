// The company's own words for the names in layouts. They are those of the program until a company can choose.

#include <algorithm>
#include <cstring>

#include "host/ground/remoteconfig/aceaccess.h"

namespace {

struct Word {
    const char *key, *text;
};
constexpr Word kWords[] = {{"%customer%", "Customer"}};

struct CompanyWords : ACE::IACEngine {
    bool LookupText(const char* key, Util::TString& text) override {
        auto word =
            std::ranges::find_if(kWords, [key](const Word& each) { return std::strcmp(each.key, key) == 0; });
        if (word == std::end(kWords)) return false;
        text = word->text;
        return true;
    }
};

const bool kRegistered =
    (Util::SystemObjectRegistrar::instance().SetObject("ACE::IACEngine", new CompanyWords), true);

}  // namespace
