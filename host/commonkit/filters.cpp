/*
 * Lets an element in by whether its record number is listed, read according to the filter's type.
 */
#include "host/commonkit/filters.h"

#include <algorithm>

#include "host/recordelements/edlistelement.h"

bool CurrencySelectionFilter::ElementIn(const CAbstractEdListElement& element) const {
    bool isListed = std::find(m_listed.begin(), m_listed.end(), element.GetRecNum()) != m_listed.end();
    // With an empty list, kOnlyListed lets nothing in and any other type lets everything in.
    return isListed == (m_type == kOnlyListed);
}
