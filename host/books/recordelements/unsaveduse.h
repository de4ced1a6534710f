#pragma once
// A record that somebody has chosen in an open window, but not saved there yet, is in use too: if it were
// deleted, he would lose what he typed about it. Whoever keeps such windows hands in how he finds the record
// there, and names the place as the messages do ("invoice 12 for Ash"); an empty text stands for nowhere.

#include "host/ground/base/tstring.h"

class CAbstractEdListElement;

struct UnsavedUse {
    explicit UnsavedUse(Util::TString (*describe)(const CAbstractEdListElement& element));
};

Util::TString DescribeUnsavedUse(const CAbstractEdListElement& element);
