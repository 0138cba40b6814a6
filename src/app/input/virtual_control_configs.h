#pragma once

#include <optional>
#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/gfx/sprite.h"
#include "host/commands/input_cmd.h"

// How the controls on the touch screen behave for each hero. Of entries with the same key the first counts.
namespace zarn {

class ActorVirtualButtonConfig : public DataAsset {
 public:
  enum class EInputDirection : int32_t { None = 0, Up = 1, Down = 2, Forward = 3, Backward = 4, Omni = 5 };
  enum class EActorPosture : int32_t { Free = 0, OnGround = 1, OffGround = 2 };  // Free: any

  struct TouchCriteria {
    EInputDirection direction = EInputDirection::None;
    EActorPosture posture = EActorPosture::Free;
    bool operator==(const TouchCriteria&) const = default;
  };
  struct IconEntry {
    TouchCriteria criteria;
    Ref<Sprite> icon;
  };
  struct PotentialEntry {
    uint32_t actorId = 0;
    TouchCriteria criteria;
    Ref<Sprite> icon;
    uint32_t _1 = 0, _2 = 0, _3 = 0, _4 = 0, _5 = 0;  // 0: none

    PROPERTY List<uint32_t> potentials() const;  // none without the first
  };
  struct VirtualButtonEntry {
    List<InputCmd> commands;  // one: of a button of its own; more: of the combining button
    List<PotentialEntry> potentialEntries;
  };
  struct StyleEntry {
    uint32_t style = 0;
    List<VirtualButtonEntry> virtualButtonEntries;
  };
  struct ActorEntry {
    uint32_t actorId = 0;
    List<StyleEntry> styleEntries;
  };
  struct UnblockEntry {
    uint32_t actorId = 0;
    List<VirtualButtonEntry> virtualButtonEntries;
  };

  List<ActorEntry> actorEntries;
  List<UnblockEntry> UnblockedEntries;  // when a button may be pressed though its skill isn't ready

  // Nothing for heroes and styles that aren't there.
  std::optional<List<VirtualButtonEntry>> GetVirtualButtonEntries(uint32_t actorId, uint32_t style) const;
  std::optional<List<VirtualButtonEntry>> GetUnblockedVirtualButtonEntries(uint32_t actorId) const;
};

class ActorVirtualDPadConfig : public DataAsset {
 public:
  enum class OutputMode : int32_t { FourWay = 0, EightWay = 1 };

  struct CommandHold {
    InputCmd cmd = InputCmd::None;  // None: nothing need be held
    float time = 0;                 // unscaled seconds
  };
  struct DPadConfig {
    std::string skin = "Default";
    OutputMode mode = OutputMode::EightWay;
  };
  struct DPadEntry {
    std::string actions;  // names, with | between them
    CommandHold commandHold;
    DPadConfig dPadConfig;

    bool ContainsAction(const std::string& action) const;
  };
  struct ActorEntry {
    uint32_t actorId = 0;
    List<DPadEntry> dPadEntries;
  };

  List<ActorEntry> actorEntries;

  std::optional<List<DPadEntry>> GetDPadEntries(uint32_t actorId) const;
};

class ActorVirtualStickConfig : public DataAsset {
 public:
  struct ConfigEntry {
    Vector2 deadZone{0.55f, 0.55f};
  };
  struct ActorEntry {
    uint32_t actorId = 0;
    ConfigEntry configEntry;
  };

  List<ActorEntry> actorEntries;

  std::optional<ConfigEntry> GetStickEntry(uint32_t actorId) const;
};

}  // namespace zarn

template <> struct std::hash<zarn::ActorVirtualButtonConfig::TouchCriteria> {
  size_t operator()(const zarn::ActorVirtualButtonConfig::TouchCriteria& criteria) const {
    return static_cast<size_t>(criteria.direction) * 3 + static_cast<size_t>(criteria.posture);
  }
};
