#pragma once
// The desktop view as the program starts it, without a word of Qt: main frame, form windows, message boxes.
// It paints the form engine's state and turns clicks and keys into the calls of screenengine/input.h. Without
// a display everything happens off screen, pictures included.

#include <string>

struct FormWinTag;
struct OpenMessageBox;

namespace Desktop {

// Before any window opens, once: makes the main frame and puts the view between the engine and the user.
void Start();
void Stop();

void Run();  // until the user has left the program

bool HasScreen();  // somebody can see it
void Paint();      // before the program is busy for long: nobody looks at an empty frame then

// Where the keyboard is, on the script thread. Keys that write nothing stand in <>: "Ann<Tab>12<Alt+S>".
// False: there is no such key.
bool PressKeys(const std::string& keys);
void CloseMenus();  // that a key or click has opened and nobody chose from

// What a person sees of it now, at its size on the desktop; false when the file cannot be written.
bool SavePicture(FormWinTag* window, const char* path);
bool SavePicture(OpenMessageBox* box, const char* path);

// The window laid out for paper: fields without their boxes, the table with all its rows over as many pages
// as it takes.
bool SavePaper(FormWinTag* window, const char* path);
// What the window's own Print puts on paper; of a window without one the same as above.
bool PrintToFile(FormWinTag* window, const char* path);

}  // namespace Desktop
