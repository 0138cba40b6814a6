#pragma once

#include <string>

#include "app/battle/fwd.h"
#include "app/input/input_parts.h"
#include "app/input/virtual_control_configs.h"
#include "app/render/resolution_size.h"
#include "app/ui/window/js_ui_window.h"
#include "engine/core/ordered_map.h"
#include "host/settings/settings_sections.h"

namespace zarn {

class IDirectionProvider;
class RectTransform;
class StyleController;
class TouchDispatcher;
class VirtualButtonCommand;
class VirtualButtonDynamic;
class VirtualButtonInherit;
class VirtualButtonOmni;
class VirtualDirectionStyleController;
class VirtualDPad;
class VirtualStick;

// A control that the player may arrange, known by its object's name.
struct TouchControls {
  static constexpr const char* direction = "Direction";  // the stick and the d-pad

  static int32_t AspectKey();  // of the layout for the screen as it is
  static const ControlGroup& GroupFor(const TouchSettings& settings);
  // Also under the name that a control had earlier; null without one.
  static const ControlConfig* Find(const ControlGroup& group, const std::string& control);
  static void Apply(const ControlConfig& config, RectTransform& control);
  static ControlConfig Read(const RectTransform& control);
  static float AlphaOf(const RectTransform& control);
  static Ptr<StyleController> StylesIn(const RectTransform& control);
};

// The controls on the screen with which one fights. The input manager opens this window and asks it once a frame.
class TouchInput : public JsUIWindow, public ITouchInput {
 public:
  Ptr<VirtualDirectionStyleController> directionStyleController;  // the stick, the d-pad
  Ptr<VirtualDPad> dPad;
  Ptr<VirtualStick> stick;
  bool dPadFollowStick = true;
  Ptr<TouchDispatcher> dispatcher;  // all controls stand below it
  Ref<ActorVirtualStickConfig> actorVirtualStickConfig;
  Ref<ActorVirtualDPadConfig> actorVirtualDPadConfig;
  Ref<ActorVirtualButtonConfig> actorVirtualButtonConfig;
  Ref<TouchSettings> settings = MakeRef<TouchSettings>();  // the layout as it is authored
  List<Ptr<RectTransform>> controls;

  UNSAVED List<Ptr<VirtualButtonCommand>> VirtualButtonCommandList;
  UNSAVED List<Ptr<VirtualButtonOmni>> VirtualButtonOmniList;
  UNSAVED List<Ptr<VirtualButtonInherit>> VirtualButtonInheritList;
  UNSAVED Ptr<zarn::VirtualButtonDynamic> VirtualButtonDynamic;

  // Whether one fights on the screen, or with keys and mouse. It may change at any time.
  static void SetMobileUI(bool isOn);
  PROPERTY static const OrderedMap<std::string, std::string>& RenamedControlDict();  // the names of earlier versions

  HIDDEN bool IsOpen() const override { return Inited(); }
  PROPERTY Vector2 Direction() const override;
  bool TrySyncDirection(Vector2 direction) override;
  HIDDEN Presses TakePresses() override;
  // Without potentials, no button changes; without skills of teachers, none shows.
  void BindPlayerAndActor(Ptr<PlayerObj> player, uint32_t actorId, uint32_t style,
                          std::optional<List<uint32_t>> potentialIds, std::optional<List<uint32_t>> inheritSkillIds);

  HIDDEN void OnSetup() override;

 protected:
  void OnInit() override;
  void OnUninit() override;

 private:
  using VirtualButtonEntry = ActorVirtualButtonConfig::VirtualButtonEntry;
  using PotentialEntry = ActorVirtualButtonConfig::PotentialEntry;

  void CollectButtons();
  void CacheDefaultSettings();
  void LoadConfig();
  void OnResolutionChanged(ResolutionSize) { LoadConfig(); }
  void SyncDPadPositionWithStick();
  void OnStickPositionChanged();
  void ChooseProvider();

  void CollectPresses();
  void ResetVirtualButtons();
  void BindPlayer(const Ptr<PlayerObj>& player);
  void UpdateVirtualStickConfig(bool isSpecialized);
  void BindInherits(const List<uint32_t>& skillIds);
  Ptr<VirtualButtonOmni> ButtonFor(const VirtualButtonEntry& entry) const;
  void UpdateVirtualButtons(uint32_t style, const List<uint32_t>& potentialIds);
  void UpdateUnblocked(const List<uint32_t>& potentialIds);
  void OnActionChanged(Ptr<GameActionLogic> previous, Ptr<GameActionLogic> current);
  static bool SkillRequireDPad(const ActorVirtualDPadConfig::DPadEntry& entry);
  void ShowDPad(const ActorVirtualDPadConfig::DPadConfig* needed);

  Ptr<IDirectionProvider> directionProvider;  // which of both is shown
  int32_t directionStyle = 0;                 // as the player wants it
  bool isDPadNeeded = false;                  // whatever the player wants
  uint32_t actorId = 0;
  Ptr<PlayerObj> boundPlayer;
  OrderedMap<InputCmd, Ptr<VirtualButtonOmni>> VirtualButtonOmniMap;
  List<Press> presses;  // not yet taken
};

}  // namespace zarn
