#pragma once
// The audit of a whole company: what holds after every step that anybody takes in any window.

#include <string>

std::string WhatIsWrongInTheBooks();  // a line for each broken rule; empty when all hold
std::string WhatIsWrongOnPaper();     // of forms, checks and statements, if each were printed now
std::string GetClosedPeriod();        // what was moved on each of its days
std::string WhatIsLeftInTheBooks();   // of a company without transactions: every figure that isn't zero
// Costs are worked out from the day of a change on. Those that come out differently from the first day on.
std::string WhatOtherCostsGoodsHave();
