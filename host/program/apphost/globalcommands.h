#pragma once
// Commands that the program itself has, whatever window is open.

void AddHostCommands();  // to the global map
