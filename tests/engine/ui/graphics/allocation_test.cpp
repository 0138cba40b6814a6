#include <cstdlib>
#include <new>

#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mask.h"
#include "engine/ui/graphics/mesh_text.h"

#if !__has_feature(address_sanitizer)  // which has an operator of its own

namespace {

int allocations = 0;

}  // namespace

void* operator new(size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace zarn {
namespace {

TEST(Graphics, TakeNoMemoryWhileNothingChanges) {
  CanvasPictures bench;
  Ptr<GameObject> mask = bench.Add(R"({$type: "RectMask"})", {0, 0, 300, 200});
  Ptr<Graphic> graphics[] = {
      bench.Add(R"({$type: "MeshText", text: "<b>Some</b> text 中文"})", {0, 0, 200, 100})->GetComponent<Graphic>(),
      bench.Add(R"({$type: "MeshText", text: "masked", enableAutoSizing: true})", {0, 0, 200, 100}, mask)->GetComponent<Graphic>(),
      bench.Add(R"({$type: "Text", text: "plain"})", {0, 0, 200, 100})->GetComponent<Graphic>(),
      bench.Add(R"({$type: "Image", type: "Filled"})", {0, 0, 200, 100})->GetComponent<Graphic>()};
  bench.Step(2);
  const int before = allocations;
  for (const Ptr<Graphic>& graphic : graphics) {
    graphic->bounds();
    graphic->OnWillRender();
    EXPECT_NE(graphic->Describe().mesh, nullptr);
  }
  EXPECT_EQ(allocations, before);
}

}  // namespace
}  // namespace zarn

#endif
