#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/any.h"
#include "engine/gfx/screen.h"
#include "engine/scene/game_object.h"
#include "fixed/fp.h"
#include "math/physics/layer_helper.h"

namespace zarn {

struct GameUtility {
  // Objects that authored data names by their part in the game.
  enum class SpecialTargetType : int32_t {
    None = 0,
    Player = 1,
    FightCamera = 2,
    MapElement = 3,
    Custom = 4,
    BGMSource = 5,
    Npc = 7,
    FightCameraMotor = 8,
    TLParticipant = 9,
    Player2 = 10,
    AllPlayers = 11,
    AllEnemies = 12,
    AllMapElements = 13,
  };

  struct DynamicTarget {
    SpecialTargetType Type = SpecialTargetType::None;
    std::string Name;

    Ptr<GameObject> GetTarget() const { return GetSpecialTarget(Type, Name, true); }
  };

  // The battle finds them; without one there are none.
  HIDDEN static inline std::function<std::vector<Ptr<GameObject>>(SpecialTargetType type, const std::string& name)>
      findSpecialTargets;
  static Ptr<GameObject> GetSpecialTarget(SpecialTargetType sType, const std::string& name, bool warning = true);
  // Nothing for None; an empty list for the kinds of which there is one.
  static std::optional<std::vector<Ptr<GameObject>>> GetSpecialTargets(SpecialTargetType sType, const std::string& name);
  static bool IsSpecialTargetMoreThanOne(SpecialTargetType sType) { return sType >= SpecialTargetType::AllPlayers; }

  // So that battles and pictures differ from one start of the game to the next. The battle takes the seed.
  static void InitRandom();
  HIDDEN static inline std::function<void(int32_t seed)> seedBattle;

  // Picks by weight; `draw` is a random number in [0, 1). The list must not be empty. A draw of 0 picks the
  // first item, whatever it weighs.
  template <class T, class F> HIDDEN static const T& SingleRandom(const std::vector<T>& srcList, F&& getWeight, Fp draw) {
    Fp total;
    for (const T& item : srcList) total += getWeight(item);
    const Fp threshold = draw * total;
    Fp sum;
    for (const T& item : srcList) {
      sum += getWeight(item);
      if (sum >= threshold) return item;
    }
    return srcList.front();
  }
  // For scripts: draws from a generator of theirs, which gives numbers in [0, 1), or from the battle's.
  static Any SingleRandom(const AnyList& srcList, Delegate<Fp(Any)> getWeight, Delegate<double()> randGen = {});
  HIDDEN static inline std::function<Fp()> drawFromBattle;

  // Of everything that the object and those below it draw, inactive ones too. Unknown names mean Default.
  static void SetSortingLayer(Ptr<GameObject> object, int32_t sortingLayerID, int32_t orderInLayer = 0);
  static void SetSortingLayer(Ptr<GameObject> object, LayerHelper::ESortingLayer layer, int32_t orderInLayer = 0) {
    SetSortingLayer(object, static_cast<int32_t>(layer), orderInLayer);
  }
  static void SetSortingLayer(Ptr<GameObject> object, const std::string& sortingLayerName, int32_t orderInLayer = 0);
  static void SetRenderVisible(Ptr<GameObject> object, bool visible);
  // Of the object and all below it, or only of those that draw something.
  static void SetObjectLayer(Ptr<GameObject> object, LayerHelper::ObjectLayer layer, bool onlyRenderers);
  static void InitLocalPosition(Ptr<Transform> trans, Ptr<Transform> parent);  // below it, without an offset

  static std::string GetMD5(const Bytes& data);         // "0A-1B-…"
  static std::string GetMD5(const std::string& text);   // "0a1b…"

  // Whether two values or objects are equal in all that has values itself: numbers, records, and lists of these.
  static bool CompareProperties(const Any& obj1, const Any& obj2, const Type* type,
                                const std::vector<std::string>& ignoreList = {});

  PROPERTY static int32_t FrameRate() { return Screen::targetFrameRate; }
  static void SetFrameRate(int32_t frames) { Screen::targetFrameRate = frames; }
  PROPERTY static int32_t VSyncCount() { return Screen::vSyncCount; }
  static void SetVSyncCount(int32_t count) { Screen::vSyncCount = count; }
  PROPERTY static int32_t RefreshRate() { return Screen::currentResolution().refreshRate; }

  static float GetPressPressure(int32_t touchId);  // the touch of this index; 1 where there is none
  static void Vibrate() {}
};

}  // namespace zarn
