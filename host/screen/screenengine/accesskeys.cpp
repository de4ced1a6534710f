/*
 * Gives the titles of a window or a menu access keys that don't collide. SettleAccessKeys first
 * collects the letters that are fixed, then goes through the titles group by group; a wish that
 * finds its letter taken goes to the losers, and MarkAnother looks for a free letter for those at
 * the end. All of them share one set of taken letters, and the titles are changed in place, so a
 * letter's owner depends on the order in which the groups are settled.
 */
#include "host/screen/screenengine/accesskeys.h"

#include <algorithm>
#include <set>
#include <string>

#include "host/ground/baseruntime/englishletters.h"
#include "host/ground/baseruntime/resources.h"
#include "host/screen/commandshell/menus.h"
#include "host/screen/commandshell/navbar.h"
#include "host/screen/screenengine/codes.h"
#include "host/screen/screenengine/formwindow.h"
#include "host/screen/screenengine/screentext.h"

using Util::UpperLetter;

namespace {

// "&&" is the sign itself.
size_t FindMark(std::string_view title) {
    size_t mark = title.find('&');
    // Steps over pairs: in "Build && &Close" the first sign is at 6, the search goes on from 8 and
    // finds the mark at 9.
    while (mark != title.npos && mark + 1 < title.size() && title[mark + 1] == '&')
        mark = title.find('&', mark + 2);
    // A sign at the end or before a space, as in "R & D", marks nothing.
    return mark != title.npos && mark + 1 < title.size() && title[mark + 1] != ' ' ? mark : title.npos;
}

void MarkAnother(Util::TString& title, std::set<char>& taken) {
    std::string text = title.c_str();
    if (const size_t mark = FindMark(text); mark != text.npos) text.erase(mark, 1);
    // The search takes the letter as it finds it, since insert tells whether it was still free.
    // "&Save" with S taken becomes "S&ave", and A is taken from then on. Without a free letter the
    // title stays unmarked.
    const auto free = std::ranges::find_if(text, [&](char letter) {
        return UpperLetter(letter) >= 'A' && UpperLetter(letter) <= 'Z' &&
               taken.insert(UpperLetter(letter)).second;
    });
    if (free != text.end()) text.insert(free, '&');
    title = text.c_str();
}

bool IsWayToSave(const FormObjTag* object) {
    constexpr int16_t kSaveAndNext = 54;
    return object->type == ObjectType::kButton &&
           (object->id == kObjOk || object->id == kObjSaveNew || object->id == kSaveAndNext);
}

}  // namespace

// A layout with `keeps "N"` has a form that answers Alt+N itself.
static std::string LettersOfForm(const FormWinTag* window) {
    const ResourceNode* layout = FindResource(window->module, kResLayouts, window->layout);
    return layout ? layout->Text("keeps") : "";
}

char AccessKeyOf(const char* title) {
    const size_t mark = FindMark(title);
    return mark == std::string::npos ? char(0) : UpperLetter(title[mark + 1]);
}

void SettleAccessKeys(FormWinTag* window) {
    const std::string kept = LettersOfForm(window);
    std::set<char> taken(kept.begin(), kept.end());
    // A modal window leaves the main menus out, so their letters are free in it.
    if (!window->isModal) {
        for (HMENU menu : GetMenuBar()) taken.insert(AccessKeyOf(menu->title));
    }
    // The strip's labels stand in `titles` from the start, which puts them ahead of the fields.
    std::vector<Util::TString*> waysToSave, titles = window->bar->GetLabels(), actions, losers;
    for (FormObjTag* object : ScreenText::ObjectsInSight(window)) {
        if (object->type == ObjectType::kHtml) continue;
        for (const auto& [tab, title] : ScreenText::TabsOf(object)) taken.insert(AccessKeyOf(title.c_str()));
        const bool acts = object->type == ObjectType::kButton || object->IsSwitch();
        (IsWayToSave(object) ? waysToSave : acts ? actions : titles).push_back(&object->title);
    }
    // Losers wait until all groups are through; given a letter at once, one could take what a
    // later title wishes for. A title without a mark stays without one here.
    const auto settle = [&](const std::vector<Util::TString*>& wishes) {
        for (Util::TString* title : wishes) {
            const char key = AccessKeyOf(*title);
            if (key && !taken.insert(key).second) losers.push_back(title);
        }
    };
    settle(waysToSave);
    // They save in every such window, also where the buttons are called Build & Close.
    if (FormWinGetObjHandle(window, kObjSaveNew)) taken.insert({'A', 'S'});
    settle(titles);
    settle(actions);
    for (Util::TString* title : losers) MarkAnother(*title, taken);
}

void GiveAccessKeys(const std::vector<Util::TString*>& titles) {
    std::set<char> taken;
    std::vector<Util::TString*> others;
    for (Util::TString* title : titles) {
        const char key = AccessKeyOf(*title);
        // Unlike in a window, a title that wished for nothing gets a letter too.
        if (!key || !taken.insert(key).second) others.push_back(title);
    }
    for (Util::TString* title : others) MarkAnother(*title, taken);
}
