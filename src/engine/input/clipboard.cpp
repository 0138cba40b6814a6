/*
 * Hands text to SDL's clipboard and also keeps it in own, which answers whenever SDL has no text
 * to give.
 */
#include "engine/input/clipboard.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_stdinc.h>

namespace zarn {

std::string Clipboard::text() {
  if (SDL_HasClipboardText() != SDL_TRUE) return own;
  char* const shared = SDL_GetClipboardText();
  const std::string copy = shared;
  SDL_free(shared);
  return copy;
}

void Clipboard::SetText(const std::string& text) {
  own = text;
  SDL_SetClipboardText(text.c_str());
}

}  // namespace zarn
