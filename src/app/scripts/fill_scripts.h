#pragma once

namespace zarn {

// Gives the battle all functions that data calls by name, and the classes of actors what they do. Once is enough.
void FillScripts();

}  // namespace zarn
