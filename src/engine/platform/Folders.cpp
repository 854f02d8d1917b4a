#include "engine/platform/Folders.h"

Global<std::filesystem::path> Folders::program(".");
Global<std::filesystem::path> Folders::content("content");
Global<std::filesystem::path> Folders::persistentData("data");
Global<std::filesystem::path> Folders::temporaryCache("cache");
