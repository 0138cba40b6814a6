/*
 * Checks that graphics which don't change can be measured, prepared and described again without a
 * single allocation. It is compiled only where allocations are counted.
 */
#include "engine/allocations.h"
#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mask.h"
#include "engine/ui/graphics/mesh_text.h"

#ifdef COUNTS_ALLOCATIONS

namespace zarn {
namespace {

TEST(Graphics, TakeNoMemoryWhileNothingChanges) {
  CanvasPictures bench;
  Ptr<GameObject> mask = bench.Add(R"({$type: "RectMask"})", {0, 0, 300, 200});
  Ptr<Graphic> graphics[] = {
      bench.Add(R"({$type: "MeshText", text: "<b>Some</b> text 中文"})", {0, 0, 200, 100})->GetComponent<Graphic>(),
      bench.Add(R"({$type: "MeshText", text: "masked", enableAutoSizing: true})", {0, 0, 200, 100}, mask)
          ->GetComponent<Graphic>(),
      bench.Add(R"({$type: "Text", text: "plain"})", {0, 0, 200, 100})->GetComponent<Graphic>(),
      bench.Add(R"({$type: "Image", type: "Filled"})", {0, 0, 200, 100})->GetComponent<Graphic>()};
  // The first frames may allocate, as meshes are built then; counting starts afterwards.
  bench.Step(2);
  const int before = allocations;
  for (const Ptr<Graphic>& graphic : graphics) {
    graphic->bounds();
    graphic->OnWillRender();
    // Without a mesh the count would prove nothing, as there would have been nothing to keep.
    EXPECT_NE(graphic->Describe().mesh, nullptr);
  }
  EXPECT_EQ(allocations, before);
}

}  // namespace
}  // namespace zarn

#endif
