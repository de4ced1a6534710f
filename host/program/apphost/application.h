#pragma once
// One start and one end for the program, the tests and the benchmarks: host, forms library and initialisers
// come up together and in order.

#include "host/ground/base/system.h"
#include "host/ground/base/tstring.h"
#include "host/ground/baseruntime/resources.h"

// Creates what the forms need, runs their initialisers and makes the main frame; a second call does nothing.
// Then a company can be opened (hostservices/session.h).
void StartApplication();

// Closes the company and takes everything down again. False: a window stayed open because its user cancelled,
// and the program goes on.
bool EndApplication();
