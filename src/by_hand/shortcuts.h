#pragma once

namespace zarn::shortcuts {

// Functions of the scripts, for what one wants to see without playing that far. Each takes the words of its line.

extern const char* const enter;
extern const char* const pourOil;
extern const char* const sendFoe;
extern const char* const wishForRoom;  // from now on each world has it
extern const char* const goToRoom;
extern const char* const joinRoom;

}  // namespace zarn::shortcuts
