#pragma once

#include "app/ui/text/text_resolver.h"

namespace zarn::Moxa::UI {

// Lets lines of languages without blanks end between phrases. What holds a zero-width space was marked before.
class TextResolverBudouX : public ITextResolver {
 public:
  std::string Resolve(Ptr<MeshText> component, const std::string& text, bool instant) override;
};

// Puts readings above characters. They depend on the font's size, also where the text chooses that itself.
class TextResolverRuby : public ITextResolver {
 public:
  std::string Resolve(Ptr<MeshText> component, const std::string& text, bool instant) override;
};

}  // namespace zarn::Moxa::UI
