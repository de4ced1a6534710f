#pragma once
// The companies that this user had open last. File offers them, and so does the desk while none is open.

void AddLastCompaniesToMenu();
void NoteOpenCompany();  // the one that is open now is the latest
