/*
 * Lets a list element in or keeps it out by its record number, its sublevel or its parent.
 */
#include "host/books/commonkit/filters.h"

#include <algorithm>

#include "host/books/recordelements/edlistelement.h"

bool SelectionFilter::ElementIn(const CAbstractEdListElement& element) const {
    bool isListed = std::find(m_listed.begin(), m_listed.end(), element.GetRecNum()) != m_listed.end();
    // With nothing listed, kOnlyListed lets nothing in and any other type lets everything in.
    return isListed == (m_type == kOnlyListed);
}
bool SubLevelFilter::ElementIn(const CAbstractEdListElement& element) const {
    return element.GetSubLevel() <= m_level;
}
bool ParentFilter::ElementIn(const CAbstractEdListElement& element) const {
    return element.GetParentRecNum() == m_parent;
}
