#pragma once

#include <string>
#include <string_view>

namespace zarn {

class Label;

// Puts readings above characters: <ruby=かん>漢</ruby>. The result is for labels, in the size that this one has
// right now.
std::string ReplaceRubyTags(const Label& label, std::string_view text);

}  // namespace zarn
