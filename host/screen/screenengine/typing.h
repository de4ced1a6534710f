#pragma once
// What a user has begun to type into a window, for those who have news for it at that moment.

struct FormObjTag;
struct FormWinTag;

bool IsUserTyping(FormWinTag* window);      // a text that isn't stored yet
void ReadAroundTyping(FormWinTag* window);  // all fields and tables again, but not that one
void ReadAroundTyping(FormObjTag* object);  // the same with one of them
// The text of the field in which the cursor stands was read again because of such news: whoever goes on there
// does so where he was. Told once.
bool HasNews(const FormObjTag* object);

// Somebody is typing there, and none of the window's own handlers runs: whoever reads it again now has news
// from elsewhere, and what is being typed stays.
bool IsNewsWhileTyping(FormWinTag* window);
