#pragma once
// Who buys from the sample company, and what it sells.

bool MakeSampleSales();
