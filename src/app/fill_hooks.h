#pragma once

namespace zarn {

// Gives the lower floors what they need of the application. Once, before anything starts.
void FillHooks();

}  // namespace zarn
