/*
 * Turns SDL's events into reports to the package's controllers, the touches and the user
 * interface. DeviceLink::Handle keeps a Devices for the present package and passes each event on
 * to it. There the mouse, finger and joystick handlers are asked in turn, and what they leave goes
 * to the keys, the typed text or the window. Places are first brought to screen pixels from the
 * lower left. The cursor's hooks are shared, so an old Devices must be gone before a new one is
 * made.
 */
#include "engine/input/devices.h"

#include <SDL2/SDL.h>

#include <algorithm>

#include "engine/gfx/screen.h"
#include "engine/input/clipboard.h"
#include "engine/input/cursor.h"
#include "engine/input/scancodes.h"
#include "engine/input/standard_elements.h"
#include "engine/input/touches.h"
#include "engine/ui/controls/input_field.h"
#include "engine/ui/events/event_system.h"

namespace zarn::Plexin {
namespace {

// Each kind counts up from its own base, and HandleJoystick must add the same base as RawElements.
// Axis 2 is 102, button 3 is 153, and hat 1 takes 204 to 207.
constexpr int rawAxes = 100, rawButtons = 150, rawHats = 200;  // elements of devices that nobody knows
constexpr int64_t mouseFinger = -1;

// Pixels from the lower left, of a place in a window's own measure.
Vector2 ToScreen(uint32_t windowId, int x, int y) {
  int width = Screen::width(), height = Screen::height();
  if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
  // SDL counts y from the top, hence the 1 minus. In a window of 400 by 300 on a screen of 800 by
  // 600, (100, 75) becomes the part (0.25, 0.75) and then (200, 450). A size of 0 counts as 1, to
  // keep the division possible.
  const Vector2 part{static_cast<float>(x) / static_cast<float>(std::max(width, 1)),
                     1 - static_cast<float>(y) / static_cast<float>(std::max(height, 1))};
  return part * Vector2(static_cast<float>(Screen::width()), static_cast<float>(Screen::height()));
}

Vector2 ToScreen(const SDL_TouchFingerEvent& finger) {
  return {finger.x * static_cast<float>(Screen::width()), (1 - finger.y) * static_cast<float>(Screen::height())};
}

// Screens that feel no pressure report none.
float PressureOf(const SDL_TouchFingerEvent& finger) { return finger.pressure > 0 ? finger.pressure : 1; }

// True only while there is an EventSystem, which is why HandleKey uses the current one unchecked
// after it.
bool IsTyping() {
  const Ptr<EventSystem> events = EventSystem::Current();
  if (!events || !events->selected()) return false;
  const Ptr<InputField> field = events->selected()->GetComponent<InputField>();
  return field && field->isFocused();
}

// SDL's own name for a model has a checksum in it, which changes; maker and product don't.
Guid ModelOf(SDL_Joystick* joystick) {
  const uint16_t numbers[] = {SDL_JoystickGetVendor(joystick), SDL_JoystickGetProduct(joystick)};
  Guid guid;
  if (numbers[0] == 0) return guid;
  // High byte first, maker before product: 0x1234 and 0x5678 fill the first four bytes with 12 34
  // 56 78, and the other twelve stay zero.
  for (size_t i = 0; i < 4; ++i) guid.bytes[i] = static_cast<uint8_t>(numbers[i / 2] >> (i % 2 == 0 ? 8 : 0));
  return guid;
}

// The same for the same serial number; most devices have none.
Guid DeviceOf(SDL_Joystick* joystick) {
  const char* serial = SDL_JoystickGetSerial(joystick);
  Guid guid;
  if (serial == nullptr || *serial == '\0') return guid;
  uint64_t hash = 0xcbf29ce484222325;
  for (size_t i = 0; i < guid.bytes.size(); ++i) {
    for (const char* c = serial; *c != '\0'; ++c) hash = (hash ^ static_cast<uint8_t>(*c)) * 0x100000001b3;
    guid.bytes[i] = static_cast<uint8_t>(hash >> 32);
  }
  return guid;
}

List<Element> RawElements(SDL_Joystick* joystick) {
  List<Element> elements;
  auto add = [&](int id, const std::string& name, ElementType type) { elements.push_back({id, name, type}); };
  for (int i = 0; i < SDL_JoystickNumAxes(joystick); ++i) add(rawAxes + i, "Axis " + std::to_string(i), ElementType::Axis);
  for (int i = 0; i < SDL_JoystickNumButtons(joystick); ++i)
    add(rawButtons + i, "Button " + std::to_string(i), ElementType::Button);
  // Four buttons for each hat: i = 7 is way 3 of hat 1, so it gets the id 207 and the name "Hat 1
  // Left".
  for (int i = 0; i < 4 * SDL_JoystickNumHats(joystick); ++i) {
    constexpr const char* ways[] = {" Up", " Right", " Down", " Left"};  // the bits of a hat, in their order
    add(rawHats + i, "Hat " + std::to_string(i / 4) + ways[i % 4], ElementType::Button);
  }
  return elements;
}

// The range of int16_t reaches one step farther below zero: -32768 / 32767 would be a little less
// than -1.
float ToAxis(int16_t value) { return std::max(static_cast<float>(value) / 32767, -1.0f); }

}  // namespace

// Owns what Open got from SDL. A gamepad brings its joystick with it, so just one of the two is
// closed.
struct Devices::Joystick {
  SDL_GameController* gamepad = nullptr;  // null for what SDL doesn't know
  SDL_Joystick* joystick = nullptr;
  Ref<Controller> controller;

  ~Joystick() {
    if (gamepad != nullptr) SDL_GameControllerClose(gamepad);
    else SDL_JoystickClose(joystick);
  }
};

Devices::Devices(Ref<Package> inputPackage) : package(std::move(inputPackage)) {
  // Otherwise SDL would make mouse events out of touches and touches out of the mouse, and one
  // press would be reported twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a touch is no use of the mouse
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // Once, since joysticks would get other numbers; without it there are none.
  [[maybe_unused]] static const int started = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
  Cursor::show = [](bool isVisible) { SDL_ShowCursor(isVisible ? SDL_ENABLE : SDL_DISABLE); };
  // SetVisible calls the hook only on a change, so what was chosen before there was one is applied
  // here.
  Cursor::show(Cursor::visible());
  Cursor::confine = [](bool isOn) {
    if (SDL_Window* window = SDL_GL_GetCurrentWindow()) SDL_SetWindowMouseGrab(window, isOn ? SDL_TRUE : SDL_FALSE);
  };
  if (SDL_HasScreenKeyboardSupport() == SDL_TRUE) {
    ScreenKeyboard::show = [](bool isVisible) { isVisible ? SDL_StartTextInput() : SDL_StopTextInput(); };
  }
  // Where the event still comes, Open finds the number in the map and does nothing.
  for (int i = 0; i < SDL_NumJoysticks(); ++i) Open(i);  // they are announced only once
}

// Close takes its entry out of the map, which ends the loop, and tells the package that the
// controller is gone.
Devices::~Devices() {
  while (!joysticks.empty()) Close(joysticks.begin()->first);
  Cursor::show = nullptr;
  Cursor::confine = nullptr;
}

void Devices::Handle(const SDL_Event& event) {
  if (HandleMouse(event) || HandleFinger(event) || HandleJoystick(event)) return;
  const Ptr<EventSystem> ui = EventSystem::Current();
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: HandleKey(event.key); break;
    case SDL_TEXTINPUT:
      if (ui && IsTyping()) ui->EnterText(event.text.text);
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LoseFocus();
      if (event.window.event == SDL_WINDOWEVENT_LEAVE && ui) ui->RemovePointer(EventSystem::mousePointer);
      break;
    default: break;
  }
}

void Devices::HandleKey(const SDL_KeyboardEvent& event) {
  const bool isDown = event.type == SDL_KEYDOWN;
  if (!IsTyping()) {
    const KeyCode key = KeyOfScancode(event.keysym.scancode);
    // A held key sends further SDL_KEYDOWN events with repeat set, which are no new presses.
    if (event.repeat == 0 && key != KeyCode::None) package->keyboard()->SetButton(static_cast<int>(key), isDown);
    return;
  }
  package->keyboard()->ReleaseAll();  // what is typed moves nobody
  if (!isDown) return;
  EventSystem& ui = *EventSystem::Current();
  switch (event.keysym.sym) {
    case SDLK_v:
      if ((event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0) ui.EnterText(Clipboard::text());
      break;
    case SDLK_BACKSPACE: ui.EnterText("\b"); break;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: ui.EnterText("\n"); break;
    case SDLK_LEFT: ui.Navigate(MoveDirection::Left); break;
    case SDLK_RIGHT: ui.Navigate(MoveDirection::Right); break;
    case SDLK_UP:
    case SDLK_DOWN:
    case SDLK_ESCAPE:  // lead out
      // The line break goes first; then the key is pressed as a button after all, since ReleaseAll
      // has just let everything go.
      ui.EnterText("\n");
      package->keyboard()->SetButton(static_cast<int>(KeyOfScancode(event.keysym.scancode)), true);
      break;
    default: break;
  }
}

bool Devices::HandleMouse(const SDL_Event& event) {
  const Ref<Controller> mouse = package->mouse();
  const Ptr<EventSystem> ui = EventSystem::Current();
  constexpr int pointer = EventSystem::mousePointer;
  switch (event.type) {
    case SDL_MOUSEMOTION: {
      const Vector2 place = ToScreen(event.motion.windowID, event.motion.x, event.motion.y);
      if (mouseIsFinger) {
        MoveFinger(mouseFinger, place);
        return true;
      }
      mouse->MoveAxis(static_cast<int>(MouseElement::X), static_cast<float>(event.motion.xrel));
      mouse->MoveAxis(static_cast<int>(MouseElement::Y), static_cast<float>(-event.motion.yrel));
      Cursor::MoveTo(place);
      if (ui) ui->MovePointer(pointer, place);
      return true;
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
      const Vector2 place = ToScreen(event.button.windowID, event.button.x, event.button.y);
      if (mouseIsFinger) {
        if (event.button.button != SDL_BUTTON_LEFT) return true;
        isDown ? PressFinger(mouseFinger, place) : ReleaseFinger(mouseFinger, place);
        return true;
      }
      constexpr MouseElement elements[] = {MouseElement::Left, MouseElement::Middle, MouseElement::Right, MouseElement::Back,
                                           MouseElement::Forward};
      // SDL numbers the buttons from 1, and both arrays keep its order. Button 3 gives index 2,
      // right in both; button 4 gives 3, which is Back for the mouse and isn't passed to the user
      // interface. A 0 would wrap to a huge index and fail both bounds.
      const size_t index = event.button.button - size_t{1};
      if (index < std::size(elements)) mouse->SetButton(static_cast<int>(elements[index]), isDown);
      constexpr PointerButton buttons[] = {PointerButton::Left, PointerButton::Middle, PointerButton::Right};
      if (!ui || index >= std::size(buttons)) return true;
      isDown ? ui->PressPointer(pointer, place, buttons[index]) : ui->ReleasePointer(pointer, place, buttons[index]);
      return true;
    }
    case SDL_MOUSEWHEEL: {
      const Vector2 distance{event.wheel.preciseX, event.wheel.preciseY};
      mouse->MoveAxis(static_cast<int>(MouseElement::Wheel), distance.y);
      if (ui) ui->ScrollPointer(pointer, ToScreen(event.wheel.windowID, event.wheel.mouseX, event.wheel.mouseY), distance);
      return true;
    }
    default: return false;
  }
}

bool Devices::HandleFinger(const SDL_Event& event) {
  switch (event.type) {
    case SDL_FINGERDOWN:
      PressFinger(event.tfinger.fingerId, ToScreen(event.tfinger), PressureOf(event.tfinger));
      return true;
    case SDL_FINGERMOTION:
      MoveFinger(event.tfinger.fingerId, ToScreen(event.tfinger), PressureOf(event.tfinger));
      return true;
    case SDL_FINGERUP: ReleaseFinger(event.tfinger.fingerId, ToScreen(event.tfinger)); return true;
    default: return false;
  }
}

void Devices::PressFinger(int64_t finger, Vector2 position, float pressure) {
  const int id = Touches::Press(finger, position, pressure);
  if (const Ptr<EventSystem> ui = EventSystem::Current()) ui->PressPointer(id, position);
}

// A negative id stands for no pointer, and the user interface isn't told.
void Devices::MoveFinger(int64_t finger, Vector2 position, float pressure) {
  const int id = Touches::Move(finger, position, pressure);
  if (const Ptr<EventSystem> ui = EventSystem::Current(); ui && id >= 0) ui->MovePointer(id, position);
}

void Devices::ReleaseFinger(int64_t finger, Vector2 position) {
  const int id = Touches::Release(finger);
  if (const Ptr<EventSystem> ui = EventSystem::Current(); ui && id >= 0) ui->ReleasePointer(id, position);
}

// Releases may not arrive here while another window has the focus, so everything is let go at
// once; otherwise keys could stay down.
void Devices::LoseFocus() {
  package->ReleaseAll();
  if (const Ptr<EventSystem> ui = EventSystem::Current()) {
    // Must come before Touches::Clear, as the ids are taken from the list of touches.
    for (const Touch& touch : Touches::touches()) ui->RemovePointer(touch.fingerId);
    ui->RemovePointer(EventSystem::mousePointer);  // it may be let go elsewhere
  }
  Touches::Clear();
}

bool Devices::HandleJoystick(const SDL_Event& event) {
  // SDL reports a gamepad twice, as a controller and as a plain joystick. Asking for the right
  // kind drops the second report, whose raw ids the gamepad's elements don't use.
  const auto controllerOf = [this](int32_t instance, bool isGamepad) -> Controller* {
    const auto found = joysticks.find(instance);
    const bool isMeant = found != joysticks.end() && (found->second->gamepad != nullptr) == isGamepad;
    return isMeant ? found->second->controller.Get() : nullptr;
  };
  switch (event.type) {
    // Here which is an index among the joysticks present; in the other events, removal included,
    // it is the instance number that keys the map.
    case SDL_JOYDEVICEADDED: Open(event.jdevice.which); return true;
    case SDL_JOYDEVICEREMOVED: Close(event.jdevice.which); return true;
    case SDL_CONTROLLERAXISMOTION:
      if (Controller* controller = controllerOf(event.caxis.which, true)) {
        // SDL's sticks count y downwards, so these two are turned: full up, -32768, becomes -1 and
        // then 1. Triggers stay as they are.
        const bool pointsDown =
            event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
        controller->SetAxis(event.caxis.axis, pointsDown ? -ToAxis(event.caxis.value) : ToAxis(event.caxis.value));
      }
      return true;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      if (Controller* controller = controllerOf(event.cbutton.which, true)) {
        controller->SetButton(gamepadAxes + event.cbutton.button, event.cbutton.state == SDL_PRESSED);
      }
      return true;
    case SDL_JOYAXISMOTION:
      if (Controller* controller = controllerOf(event.jaxis.which, false))
        controller->SetAxis(rawAxes + event.jaxis.axis, ToAxis(event.jaxis.value));
      return true;
    case SDL_JOYBUTTONDOWN:
    case SDL_JOYBUTTONUP:
      if (Controller* controller = controllerOf(event.jbutton.which, false)) {
        controller->SetButton(rawButtons + event.jbutton.button, event.jbutton.state == SDL_PRESSED);
      }
      return true;
    case SDL_JOYHATMOTION:
      if (Controller* controller = controllerOf(event.jhat.which, false)) {
        // The event holds the whole state of the hat, so all four ways are set each time. A value
        // of 3 presses up and right and releases down and left.
        for (int way = 0; way < 4; ++way)
          controller->SetButton(rawHats + 4 * event.jhat.hat + way, (event.jhat.value >> way & 1) != 0);
      }
      return true;
    default: return false;
  }
}

void Devices::Open(int index) {
  const int32_t instance = SDL_JoystickGetDeviceInstanceID(index);
  if (joysticks.contains(instance)) return;
  auto opened = std::make_unique<Joystick>();
  if (SDL_IsGameController(index) == SDL_TRUE) opened->gamepad = SDL_GameControllerOpen(index);
  // What SDL fails to open as a gamepad is still tried as a plain joystick with raw elements. If
  // that fails too, nothing is kept.
  opened->joystick = opened->gamepad != nullptr ? SDL_GameControllerGetJoystick(opened->gamepad) : SDL_JoystickOpen(index);
  if (opened->joystick == nullptr) return;

  const auto controller = MakeRef<Controller>();
  const char* name = SDL_JoystickName(opened->joystick);
  controller->hardwareName = name != nullptr ? name : "Joystick";
  controller->identity.controllerType = ControllerType::Joystick;
  controller->identity.hardwareIdentifier = controller->hardwareName;
  controller->identity.hardwareTypeGuid = ModelOf(opened->joystick);
  controller->identity.deviceInstanceGuid = DeviceOf(opened->joystick);
  const HardwareMap* known = package->config->FindJoystick(controller->identity.hardwareTypeGuid);
  controller->name = known != nullptr ? known->name : controller->hardwareName;
  controller->elements = opened->gamepad != nullptr ? GamepadElements() : RawElements(opened->joystick);
  if (opened->gamepad != nullptr) controller->sticks = GamepadSticks();
  if (SDL_JoystickHasRumble(opened->joystick) == SDL_TRUE) {
    controller->vibrate = [joystick = opened->joystick](float left, float right, float seconds) {
      // Expects 0 to 1: 0.5 becomes 32767. SDL wants the time in milliseconds, so 0.25 seconds
      // become 250.
      const auto level = [](float value) { return static_cast<uint16_t>(value * 65535); };
      SDL_JoystickRumble(joystick, level(left), level(right), static_cast<uint32_t>(seconds * 1000));
    };
  }
  opened->controller = controller;
  joysticks.emplace(instance, std::move(opened));
  package->Connect(controller);
}

void Devices::Close(int32_t instance) {
  const auto found = joysticks.find(instance);
  if (found == joysticks.end()) return;
  // Lives to the end of the function, so the handle that vibrate holds is still open while the
  // package disconnects the controller, and is closed after that.
  const std::unique_ptr<Joystick> closed = std::move(found->second);
  joysticks.erase(found);
  package->Disconnect(closed->controller);
}

void DeviceLink::Handle(const SDL_Event& event) {
  const Ref<Package> present(Package::Instance());
  // Compared at each event, so a game that starts its input, or starts it anew, gets its Devices
  // with the next event, and that same event already reaches it.
  if (present != package) {
    package = present;
    // Without this, the assignment below would build the new Devices before it destroyed the old
    // one, whose destructor would then empty the hooks just filled.
    devices = nullptr;  // first, since both use the same cursor
    if (present) devices = std::make_unique<Devices>(present);
  }
  if (devices) devices->Handle(event);
}

}  // namespace zarn::Plexin
