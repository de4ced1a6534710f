#pragma once
// No bank sends its statements here. For tests remote.ini names an account that is taken to get them.

class CAccnt;

bool IsAccntBOL(const CAccnt& account);  // set up for online statements
