#include "app/battle/actor/hit_box.h"

#include "app/battle/not_built.h"

namespace zarn {

void HitBox::Init(Ptr<ActorBase>, const std::string&, Fp2, Fp2, Fp) { ThrowNotBuilt("HitBox.Init"); }
void HitBox::DisableAndUnref() { ThrowNotBuilt("HitBox.DisableAndUnref"); }
Vector2 HitBox::CenterPos() const {
  NOT_BUILT("HitBox.CenterPos");
  return {};
}

void BehitBox::Init(Ptr<ActorBase>, Fp2, Fp2, int32_t) { ThrowNotBuilt("BehitBox.Init"); }
void BehitBox::OnTriggerEnter2D(Collider2D&) { NOT_BUILT("BehitBox.OnTriggerEnter2D"); }
void BehitBox::OnTriggerExit2D(Collider2D&) { NOT_BUILT("BehitBox.OnTriggerExit2D"); }
void BehitBox::OnTriggerB2Enter2D(B2Collider2D&) { NOT_BUILT("BehitBox.OnTriggerB2Enter2D"); }
void BehitBox::OnTriggerB2Exit2D(B2Collider2D&) { NOT_BUILT("BehitBox.OnTriggerB2Exit2D"); }

}  // namespace zarn
