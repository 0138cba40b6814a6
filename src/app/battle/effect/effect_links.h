#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "engine/scene/transform.h"
#include "fixed/fp_vector.h"

namespace zarn {

class LineRenderer2DEx;

// An effect that reaches from one actor to another, until it is switched off.
class VFXActorLink : public Component {
 public:
  enum class ELinkStyle : int32_t { RotateAndScale = 0, LineRenderer = 1 };

  ELinkStyle LinkStyle = ELinkStyle::RotateAndScale;
  Ptr<ActorBase> m_Start, m_End;
  ActorBindPos m_BindStart = ActorBindPos::Origin, m_BindEnd = ActorBindPos::Origin;
  Vector3 m_StartOffset;
  Fp2 m_EndOffset;
  float m_refLength = 1;  // of the effect when it isn't scaled
  bool m_ignoreDir = false;
  bool m_ignoreTargetAndUseEndOffsetAsGlobalPos = false;
  List<Ptr<LineRenderer2DEx>> m_Line2DList;
  std::string TargBindOffsetXKey, TargBindOffsetYKey;  // curves of the other actor's action that move the end

  void SetLink_RotateAndScale(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset, Ptr<ActorBase> end,
                              ActorBindPos bindEnd, Vector3 endOffset, float refLength, bool ignoreDir);
  void SetLink_LineRenderer(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset, Ptr<ActorBase> end,
                            ActorBindPos bindEnd, Fp2 endOffset, bool endOffsetIsGlobal);

  HIDDEN void LateUpdate() override;
  HIDDEN void OnDisable() override;

 private:
  void SetEnds(Ptr<ActorBase> start, ActorBindPos bindStart, Vector3 startOffset, Ptr<ActorBase> end, ActorBindPos bindEnd);
  Vector2 StartPoint() const;
  void Stretch();
  void DrawLines();
};

// Two chains from the hands of one actor around another.
class VFXSpecialHzDoubleChain : public Component {
 public:
  Ptr<ActorBase> ActorBinder, ActorRef;
  float BinderOffset = 1;
  // Curves of the holder's action
  std::string BindOffsetX1 = "chaindx1", BindOffsetY1 = "chaindy1", BindOffsetX2 = "chaindx2", BindOffsetY2 = "chaindy2";
  UNSAVED Ptr<Transform> m_LineA, m_LineB;

  void InitWithPlayer(Ptr<ActorBase> binder, Ptr<ActorBase> reference) { ActorBinder = binder, ActorRef = reference; }

  HIDDEN void Awake() override;
  HIDDEN void Update() override;

 private:
  void Bind(const Ptr<Transform>& line, Vector2 from, Vector2 to);
};

}  // namespace zarn
