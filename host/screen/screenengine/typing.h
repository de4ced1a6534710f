#pragma once
// What a user has begun to type into a window, for those who have news for it at that moment.

struct FormWinTag;

bool IsUserTyping(FormWinTag* window);      // a text that isn't stored yet
void ReadAroundTyping(FormWinTag* window);  // all fields and tables again, but not that one
