#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/anim/curve/gradient.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "math/physics/layer_helper.h"

namespace zarn {

class Camera;
class DamageNumUICatogory;
class DamageNumUIRoot;
class Image;
class UINumberImage;

struct HitTargetAndElement {
  int32_t UniqueId = 0;  // of the target; 0: none
  EAttrElementType Elem = EAttrElementType::None;
  float Dam = 0;  // all that the number shows
};

// A number that rises from where something happened, and fades.
class DamageNumUI : public Component {
 public:
  Ptr<UINumberImage> Num;
  Ptr<Image> imBG;
  int32_t Group = 0;
  HitTargetAndElement HitRec;
  bool EnableTint = false;
  Color TintColor{1, 1, 1, 1};

  void InitAndStart(Ptr<DamageNumUICatogory> category, const std::string& text, float face, float x, float y, float z,
                    float externScale);
  void DoUpdateFlight();
  void DoPush(float) {}
  PROPERTY float TimeEllaps() const { return m_TimeEllaps; }

  HIDDEN void Awake() override;

 private:
  void LateUpdate() override;

  Ptr<DamageNumUICatogory> m_Parent;
  float m_TimeEllaps = 0;
  float m_Face = 1;
  Vector3 m_WorldPos;
  Vector3 m_NumOriPos, m_BGPicOriPos;
  float m_ExternScale = 1;
};

// Numbers of one kind: how they fly, and how many there are.
class DamageNumUICatogory : public Component {
 public:
  Vector2 WorldSpawnOffset;  // mirrored with the facing
  Vector2 RamdonSpawnRange{0.2f, 0.2f};
  AnimationCurve OffsetXCurve = defaultOffset, OffsetYCurve = defaultOffset;  // of seconds
  AnimationCurve ScaleCurve{{{0, 0}, {0.25f, 1}}};
  Gradient ColorCurve;
  Ptr<GameObject> DuplicateFrom;
  int32_t MaxCount = 25;  // fewer on phones
  float Duration = 2;
  float MergeDamageNumberMinInterval = -1;  // seconds in which hits on one target become one number
  bool ChangeColorByElement = false;
  float BigNumberScale = 1.6f;
  std::string Mark;  // behind each number, as `UINumberImage` draws it

  // Null when none is shown
  virtual Ptr<DamageNumUI> ShowNumber(float value, float face, float x, float y, bool isBig, int32_t targetUniqueId,
                                      EAttrElementType element);
  virtual Ptr<DamageNumUI> ShowNumberSimple(float value, float x, float y);
  void OnNumberEndCallBack(Ptr<DamageNumUI> number);
  PROPERTY Ptr<DamageNumUIRoot> Root() const { return m_Root; }

  HIDDEN void Awake() override;
  HIDDEN void Start() override;

 private:
  static inline const AnimationCurve defaultOffset{{{0, 0}, {3, 40}}};

  Ptr<DamageNumUI> Take();
  void PutAside(const Ptr<DamageNumUI>& number);
  float Merge(int32_t targetUniqueId, EAttrElementType element);

  Ptr<DamageNumUIRoot> m_Root;
  List<Ptr<DamageNumUI>> m_ItemList, m_RecycleList;  // those that fly, the oldest first; those that wait
  int32_t m_maxCountReal = 25;
};

// All numbers of the battle's window. Any kind may be missing.
class DamageNumUIRoot : public Component {
 public:
  Ptr<DamageNumUICatogory> Normal, Critical, Element, BeHit, Heal, Mp;
  List<Color> ElementColor{{1, 1, 1, 1},         {1, 0.52f, 0.27f, 1}, {0.27f, 0.78f, 1, 1},  // by element
                           {0.27f, 0.45f, 1, 1}, {0.66f, 0.27f, 1, 1}, {0.2f, 0.15f, 0.15f, 1},
                           {1, 0.9f, 0, 1},      {1, 1, 1, 1},         {1, 1, 1, 1}};
  Color MpColor{0.31f, 0.69f, 1, 1}, SpColor{0.72f, 0.44f, 1, 1};
  LayerHelper::ESortingLayer SortingLayer = LayerHelper::ESortingLayer::CanvasLayer_0;

  PROPERTY static Ptr<DamageNumUIRoot> Cur() { return s_Instance; }
  void ShowHitResult(Ptr<ActorHitResult> hit);
  HIDDEN void ShowHeldOff(const ActorHitResult& hit);
  void ShowElementDamageSimple(float value, EAttrElementType element, float x, float y);
  void ShowElementResist(EAttrElementType, Vector2) {}
  void ShowMpAdd(int32_t amount, float x, float y, bool isSp, bool force);

  PROPERTY Ptr<Camera> CamCached();  // that shows the battle

  HIDDEN void Awake() override { s_Instance = this; }
  HIDDEN void OnDestroy() override;

 private:
  static inline Ptr<DamageNumUIRoot> s_Instance;
  Ptr<Camera> m_camCached;
};

}  // namespace zarn
