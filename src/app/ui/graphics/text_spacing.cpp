/*
 * Shifts the finished quads of a text sideways, line by line, so that each line grows from its
 * aligned side or its middle.
 */
#include "app/ui/graphics/text_spacing.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/graphics/label.h"

namespace zarn::Moxa::UI {

// A text has a quad for each of its characters, line breaks included.
void TextSpacing::ModifyMesh(MeshBuilder& mesh) {
  const auto label = GetComponent<Text>();
  if (!label) return Log(LogLevel::Error, "UI", "Missing Text component");
  const std::u32string characters = ToUtf32(label->text());
  // The remainder stands for the column of the alignment and gives 0, 0.5 or 1.
  const float anchor = static_cast<float>(static_cast<int>(label->alignment()) % 3) / 2;
  std::vector<Vertex>& vertices = mesh.Target().Vertices();
  for (size_t start = 0; start < characters.size();) {
    const size_t end = std::min(characters.find(U'\n', start), characters.size());
    for (size_t i = start; i < end && i * 4 + 4 <= vertices.size(); ++i) {
      // In a centred line of three letters with a Spacing of 4, they move by -4, 0 and 4.
      const float steps = static_cast<float>(i - start) - anchor * static_cast<float>(end - start - 1);
      for (size_t corner = i * 4; corner < i * 4 + 4; ++corner) vertices[corner].position.x += Spacing * steps;
    }
    start = end + 1;
  }
}

}  // namespace zarn::Moxa::UI
