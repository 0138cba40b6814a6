#include "app/battle/map/fixed_twins.h"

#include <cmath>

#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/map_element.h"
#include "engine/physics2d/collider2d.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {

namespace {

Fp CutToThousandths(float x) { return Fp(static_cast<int32_t>(std::lround(x * 1000.0f))) / Fp(1000); }
Fp3 CutToThousandths(Vector3 v) { return {CutToThousandths(v.x), CutToThousandths(v.y), CutToThousandths(v.z)}; }

void AddPlace(const Component& element) {
  if (element.GetComponent<TransformFixed>()) return;
  const Transform& transform = element.transform();
  const auto place = element.gameObject().AddComponent<TransformFixed>();
  place->localPos = CutToThousandths(transform.localPosition());
  place->localRot = CutToThousandths(transform.localEulerAngles());
  place->localScale = CutToThousandths(transform.localScale());
  place->globalPos = CutToThousandths(transform.position());
  place->globalRot = CutToThousandths(transform.eulerAngles());
  place->globalScale = CutToThousandths(transform.lossyScale());
}

void AddCollider(const BoxCollider2D& collider) {
  using CorvexPhysics::Hybrid::B2BoxCollider2D;
  if (collider.GetComponent<B2BoxCollider2D>()) return;
  const auto twin = collider.gameObject().AddComponent<B2BoxCollider2D>();
  twin->SetSize({CutToThousandths(collider.size().x), CutToThousandths(collider.size().y)});
  twin->SetOffset({CutToThousandths(collider.offset().x), CutToThousandths(collider.offset().y)});
}

void AddSize(const MapElement& element) {
  if (element.GetComponent<MapElementFixed>()) return;
  const auto twin = element.gameObject().AddComponent<MapElementFixed>();
  twin->Width = CutToThousandths(element.Width());
  twin->Height = CutToThousandths(element.Height());
}

}  // namespace

void AddFixedTwins(const GameObject& stage) {
  for (const Ptr<BoxCollider2D>& collider : stage.GetComponentsInChildren<BoxCollider2D>(true)) {
    AddPlace(*collider);
    AddCollider(*collider);
  }
  for (const Ptr<MapElement>& element : stage.GetComponentsInChildren<MapElement>(true)) {
    AddPlace(*element);
    AddSize(*element);
  }
}

}  // namespace zarn
