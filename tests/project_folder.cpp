#include "tests/folder.h"

std::filesystem::path projectFolder() { return PROJECT_FOLDER; }
