#pragma once
// A record that somebody has chosen in an open window, but not saved there yet, is in use too: if it were
// deleted, he would lose what he typed about it. Lines with an item, though, go with it when he is told.
// Whoever keeps such windows hands in how he finds the record there, and names the places as the messages do
// ("invoice 12 for Ash").

#include "host/ground/base/tstring.h"

class CAbstractEdListElement;

struct UnsavedPlaces {
    Util::TString names;  // empty: it stands nowhere
    bool haveOnlyLines = true;
};

struct UnsavedUse {
    explicit UnsavedUse(void (*find)(const CAbstractEdListElement& element, UnsavedPlaces& places));
};

UnsavedPlaces FindUnsavedUse(const CAbstractEdListElement& element);
