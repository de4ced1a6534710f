/*
 * Fills a combo box with the related companies that may be offered on a line, and finds the
 * relation behind a text. Both ways read the relations afresh and use the same two helpers,
 * IsOffered and WithAccount, so a text made for the list can be found again.
 */
#include "src/purchases/multientitycombobox.h"

#include <algorithm>

#include "host/books/catalogmodel/accnt.h"
#include "host/ground/baseruntime/ops.h"

namespace {

using Relation = DMMultiEntityRelation::DBMultiEntityRelation;

bool ReadRelations(std::vector<Relation>& relations) {
    const Util::Status status = MultiEntityDBManager::MultiEntityDBManager::GetAllRelations(relations);
    if (status.Failed()) {
        KX_LOG(4, 5)
        ("MULTIENTITY_ERROR: Failed to obtain relations from MultiEntityDBManager, %s",
         status.GetFormatStr().c_str());
    }
    return status.Succeeded();
}

bool IsOffered(const Relation& relation) {
    const CAccnt account(relation.accountRecNum);
    return relation.kind == DMMultiEntityRelation::kOfferedOnLines && relation.otherAccountRecNum > 0 &&
           account.IsValid() && !account.GetIsHidden() && !account.GetDeleted();
}

Util::TString WithAccount(const Relation& relation) {
    return relation.name + ": " + CAccnt(relation.accountRecNum).GetName();
}

}  // namespace

int32_t MultiEntityComboBox::GetItemCount() {
    UpdateList();
    return ComboBox::GetItemCount();
}

bool MultiEntityComboBox::UpdateList() {
    std::vector<Relation> relations;
    if (!ReadRelations(relations)) return false;
    // Has to be read before Clear, which empties the list.
    const Util::TString chosen = GetCurrentSelectionText();
    Clear();
    int32_t id = 0, chosenId = -1;
    for (const Relation& relation : relations) {
        if (!IsOffered(relation)) continue;
        // Counts all relations read, also those not offered, so a name can carry its account
        // though it stands in the list once.
        const bool isAmbiguous = std::ranges::count(relations, relation.name, &Relation::name) > 1;
        const Util::TString text = isAmbiguous ? WithAccount(relation) : relation.name;
        AddItem(++id, text);
        // Ids are dealt out anew on each update, so the choice is found by its text; -1 remains if
        // that entry is gone.
        if (text == chosen) chosenId = id;
    }
    return OnSetCurrentSelectionId(chosenId);
}

std::optional<Relation> MultiEntityComboBox::FindRelation(const Util::TString& text) {
    std::vector<Relation> relations;
    ReadRelations(relations);
    for (const Relation& relation : relations) {
        // The first match wins: a bare name that two relations share gives the earlier one.
        if (IsOffered(relation) && (text == relation.name || text == WithAccount(relation))) return relation;
    }
    return std::nullopt;
}
