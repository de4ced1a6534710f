#pragma once
// The last two months of the sample company, with a transaction of every kind, so that each window opens on
// something. An order is partly received, goods wait for their bill, bills and taxes are due, a check waits
// for the printer and money for the bank.

bool MakeSampleSeason();
