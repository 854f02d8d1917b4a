#pragma once

/// Lets developers begin the game anew, with tutorials, without, or so that it plays itself.
void AddTutorialDebugMenu();
