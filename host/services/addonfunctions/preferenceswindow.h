#pragma once
// The window in which a company says who it is and how it keeps its books, in pages by subject
// (preferencepages.cpp). Others hear of each change at once, open windows too.

void EditPreferences(const char* page = "");  // modal; it opens on the page of that title
