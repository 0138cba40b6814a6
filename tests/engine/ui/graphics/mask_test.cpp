/*
 * Checks how masks cut and fade what is inside them and keep pointers out, how canvases within
 * canvases are ordered, and how meshes and lines get onto a canvas. Most of it is compared as
 * pictures, for which Fill puts more into a mask than fits, so that its edges have something to
 * cut. Where a position can be worked out by hand, the tests ask for single pixels or hits
 * instead. Places are counted from the lower left corner of the parent, so what is inside a mask
 * moves with it.
 */
#include "engine/ui/graphics/mask.h"
#include "engine/gfx/line_renderer.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphics/canvas_pictures.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui/graphics/ui_mesh.h"

namespace zarn {
namespace {

class Masks : public testing::Test {
 protected:
  CanvasPictures bench;

  // Stripes and a text that are larger than what is around them.
  void Fill(Ptr<GameObject> parent) {
    // The stripes run from x = -30 to 210 and from y = -20 to 160, which is beyond the edges of
    // the masks used here.
    for (int i = 0; i < 12; ++i) {
      const float light = i % 2 == 0 ? 0.9f : 0.4f;
      bench.Add(R"({$type: "Image"})", {static_cast<float>(i * 20 - 30), -20, 20, 180}, parent)
          ->GetComponent<Image>()
          ->SetColor({light, 0.5f, 0.3f});
    }
    bench.Add(
        R"({$type: "MeshText", text: "cut off 被裁剪的文字", fontSize: 30, color: [1, 1, 1, 1], enableWordWrapping: false})",
        {-10, 30, 200, 50}, parent);
  }
};

TEST_F(Masks, CutAndFade) {
  Fill(bench.Add(R"({$type: "RectMask", insets: [10, 0, 0, 20]})", {10, 140, 140, 120}));

  Ptr<GameObject> turned = bench.Add(R"({$type: "RectMask"})", {180, 150, 100, 90});
  // The contents are added after the turn and are its children, so they turn along with it.
  turned->transform().SetLocalEulerAngles({0, 0, 15});
  Fill(turned);

  Ptr<GameObject> soft = bench.Add(R"({$type: "SoftMask"})", {320, 140, 140, 120});
  Ref<Texture2D> shape = MakeRef<Texture2D>(32, 1);
  // The alpha rises over ten columns from both ends: 0 at x = 0, 0.5 at 5, 1 from 10 to 21, and 0
  // again at 31. With a single row there is no fading up or down.
  for (int x = 0; x < 32; ++x)
    shape->SetPixel(x, 0, Color::White().WithAlpha(std::min(1.0f, static_cast<float>(std::min(x, 31 - x)) / 10)));
  soft->GetComponent<SoftMask>()->texture = shape;
  Fill(soft);

  // Only what both leave.
  Ptr<GameObject> outside = bench.Add(R"({$type: "RectMask"})", {10, 10, 100, 100});
  // On the canvas the outer mask covers 10 to 110 both ways and the inner one 50 to 190 by 40 to
  // 160, so 50 to 110 by 40 to 110 remains.
  Fill(bench.Add(R"({$type: "RectMask"})", {40, 30, 140, 120}, outside));

  Ptr<GameObject> off = bench.Add(R"({$type: "RectMask"})", {220, 20, 60, 60});
  off->GetComponent<RectMask>()->SetEnabled(false);
  // It reaches beyond its parent on the left, right and bottom, which shows whether the disabled
  // mask still cuts.
  bench.Add(R"({$type: "Image", color: [0.2, 0.7, 0.9, 1]})", {-20, -10, 120, 30}, off);
  Fill(bench.Add(R"({$type: "RectMask"})", {400, 20, 0, 60}));  // nothing is left
  bench.ExpectPicture("masks");
}

TEST_F(Masks, StopPointers) {
  // The inset takes 50 off the right, so x from 100 to 150 is open. The image spans 50 to 250: 90
  // is on it but outside the mask, and 160 is inside the mask's rectangle but in the inset.
  Ptr<GameObject> mask = bench.Add(R"({$type: "RectMask", insets: [0, 0, 50, 0]})", {100, 100, 100, 100});
  bench.Add(R"({$type: "Image"})", {-50, 0, 200, 100}, mask);
  const auto isHit = [](Vector2 point) {
    PointerEvent event;
    event.position = point;
    return !EventSystem::Current()->RaycastAll(event).empty();
  };
  bench.Step();
  EXPECT_TRUE(isHit({120, 150}));
  EXPECT_FALSE(isHit({90, 150}));
  EXPECT_FALSE(isHit({160, 150}));
}

// Order, alpha and visibility of canvases within canvases.
TEST_F(Masks, NestedCanvases) {
  Ptr<GameObject> low = bench.Add(R"({$type: "Canvas", overrideSorting: true, sortingOrder: -1})", {10, 60, 200, 150});
  bench.Add(R"({$type: "Image", color: [0.8, 0.2, 0.2, 1]})", {0, 0, 200, 150}, low);
  bench.Add(R"({$type: "Image", color: [0.2, 0.8, 0.2, 1]})", {60, 30, 200, 100});
  Ptr<GameObject> high =
      bench.Add(R"({$type: "Canvas", overrideSorting: true, sortingOrder: 5}, {$type: "CanvasGroup", alpha: 0.5})",
                {120, 90, 200, 150});
  bench.Add(R"({$type: "Image", color: [0.2, 0.3, 1, 1]})", {0, 0, 200, 150}, high);
  bench.Add(R"({$type: "MeshText", text: "half", fontSize: 40})", {20, 20, 180, 60}, high);
  bench.Add(R"({$type: "Image", color: [1, 1, 0, 1]})", {200, 10, 200, 100});  // above the green one only
  Ptr<GameObject> hidden = bench.Add(R"({$type: "Canvas", enabled: false})", {0, 0, 480, 270});
  // It would cover the whole canvas if a disabled canvas still drew its children.
  bench.Add(R"({$type: "Image"})", {0, 0, 480, 270}, hidden);
  bench.ExpectPicture("nested");
}

TEST_F(Masks, MeshesOnACanvas) {
  Ref<Mesh> mesh = MakeRef<Mesh>("Star");
  mesh->AddQuad({-20, -20, 40, 40}, {0, 0, 1, 1}, {255, 0, 0});
  Ptr<GameObject> still = bench.Add(R"({$type: "MeshFilter"}, {$type: "MeshRenderer"})", {40, 100, 10, 10});
  still->GetComponent<MeshFilter>()->sharedMesh = mesh;
  still->GetComponent<MeshRenderer>()->sharedMaterials = {Graphic::DefaultMaterial()};
  still->AddComponent<UIMesh>();
  // The mesh is now drawn by the canvas, and its own renderer must not draw it a second time.
  EXPECT_FALSE(still->GetComponent<MeshRenderer>()->enabled());
  EXPECT_EQ(still->GetComponent<UIMesh>()->mainTexture(), Texture2D::WhiteTexture());

  Ptr<GameObject> moving = bench.Add(R"({$type: "LineRenderer"}, {$type: "UIMesh"})", {200, 100, 10, 10});
  Ptr<LineRenderer> line = moving->GetComponent<LineRenderer>();
  line->SetPositions({{0, 0}, {100, 0}});
  line->startWidth = line->endWidth = 20;
  bench.Draw();
  // The object's centre is at (45, 105), and the quad reaches 20 to each side of it.
  EXPECT_EQ(bench.PixelAt(45, 105), Color32(255, 0, 0));
  // The line starts at the object's centre, (205, 105), and runs to x = 305 with 10 above and
  // below.
  EXPECT_EQ(bench.PixelAt(250, 105), Color32(255, 255, 255));
  // Only the line is changed, not the UIMesh, which has to notice by itself. Now it runs upwards,
  // so (250, 105) is empty and (205, 150) is covered.
  line->SetPositions({{0, 0}, {0, 100}});
  bench.Draw();
  EXPECT_NE(bench.PixelAt(250, 105), Color32(255, 255, 255));
  EXPECT_EQ(bench.PixelAt(205, 150), Color32(255, 255, 255));
}

}  // namespace
}  // namespace zarn
