#pragma once
// An address that a form takes over says whose it is.

#include "host/books/catalogmodel/name.h"

// Below his company or name, if it lacks that and has a free line.
Address OnForms(const CName& name, Address address);
Address ShipToOnForms(const CName& name);  // where he has his goods sent
