#pragma once
// Qt's dialog for files, in place of a message box that asks for one.

#include "host/screen/screenengine/view.h"

class QWidget;

void OpenFileDialog(QWidget* owner, OpenMessageBox* box);  // it answers the box and then goes
