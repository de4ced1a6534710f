#pragma once
// Qt wants its application object before the first font, page or widget. Whoever uses Qt first asks for it
// here; the desktop does so at the start, a program without one when it prints.

void NeedQtApplication();
