/*
 * Feeds SDL events to the device layer and checks what arrives at players, touches and the user
 * interface. Keys, fingers and mouse buttons are built by hand and passed straight to Handle,
 * while pads are virtual joysticks whose events travel through SDL's queue and are fetched by
 * Poll. Player input is read after a step of the bench, user interface input after the event
 * system's Process.
 */
#include "engine/input/devices.h"

#include <SDL2/SDL.h>

#include "engine/gfx/screen.h"
#include "engine/input/cursor.h"
#include "engine/input/input_fixture.h"
#include "engine/input/touches.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/input_field.h"
#include "engine/ui/events/event_system.h"

namespace zarn::Plexin {
namespace {

class DeviceEvents : public Inputs {
 protected:
  DeviceEvents() {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // no window has the focus here
    devices = std::make_unique<Devices>(package);
    Poll();
  }
  // The list of touches is static, so fingers still down would reach the next test.
  ~DeviceEvents() override { Touches::Clear(); }

  void Poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event) != 0) devices->Handle(event);
  }
  // The scancode is what players' keys go by here; the keycode matters for editing text and may
  // stay 0 otherwise.
  void Key(SDL_Scancode scancode, bool isDown, bool isRepeat = false, SDL_Keycode sym = 0) {
    SDL_Event event{};
    event.type = isDown ? SDL_KEYDOWN : SDL_KEYUP;
    event.key.keysym.scancode = scancode;
    event.key.keysym.sym = sym;
    event.key.repeat = isRepeat;
    devices->Handle(event);
  }
  void Finger(uint32_t type, SDL_FingerID id, float x, float y, float pressure = 0) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    event.tfinger.pressure = pressure;
    devices->Handle(event);
  }

  std::unique_ptr<Devices> devices;
};

TEST_F(DeviceEvents, ComeFromAPad) {
  // Six axes, 21 buttons and no hats.
  const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 21, 0);
  ASSERT_GE(index, 0) << SDL_GetError();
  SDL_Joystick* joystick = SDL_JoystickOpen(index);
  Poll();
  ASSERT_EQ(package->controllers().Count(), 3);
  // Two controllers are there without any pad, so the new one is third.
  const Ref<Controller> pad = package->controllers()[2];
  EXPECT_TRUE(player->Holds(pad));
  SDL_JoystickSetVirtualAxis(joystick, 1, 32767);
  SDL_JoystickSetVirtualButton(joystick, 2, 1);
  // Passes the press on before the release overwrites it. Without this update SDL would see no
  // change of the button at all.
  SDL_JoystickUpdate();
  SDL_JoystickSetVirtualButton(joystick, 2, 0);
  SDL_JoystickUpdate();
  Poll();
  bench.Step();
  // SDL counts this axis downwards, so its greatest value, 32767, arrives as -1.
  EXPECT_EQ(player->GetAxis(MoveY), -1) << "pulled back means down";
  // Pressed and released between two steps, and still reported as pressed in the one that follows.
  EXPECT_TRUE(player->GetButtonDown(Attack));
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
  SDL_JoystickClose(joystick);
  SDL_JoystickDetachVirtual(index);
  Poll();
  bench.Step();
  EXPECT_EQ(package->controllers().Count(), 2);
  EXPECT_FALSE(pad->isConnected);
  EXPECT_EQ(player->GetAxis(MoveY), 0);
}

// The game has begun anew, and nobody pulls a pad out for that.
TEST_F(DeviceEvents, GoOnWithWhatWasThereBefore) {
  const int index = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, 6, 21, 0);
  DeviceLink link;
  const auto countPads = [&] {
    SDL_Event event{};
    // Handles an empty event first, so that the link gets a call even when the queue is empty.
    // After the package is replaced, SDL announces no pad again.
    do link.Handle(event);
    while (SDL_PollEvent(&event) != 0);
    return package->controllers().Count() - 2;
  };
  EXPECT_EQ(countPads(), 1);
  package = MakeRef<Package>(Configure());
  EXPECT_EQ(countPads(), 1);
  EXPECT_TRUE(Cursor::show);
  SDL_JoystickDetachVirtual(index);
  EXPECT_EQ(countPads(), 0);
}

TEST_F(DeviceEvents, ComeFromTheKeyboard) {
  Key(SDL_SCANCODE_D, true);
  Key(SDL_SCANCODE_D, true, true);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), 1);
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  devices->Handle(event);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), 0);
  // The key is still held, but the loss of focus has released it for the player, and a repetition
  // must not press it again.
  Key(SDL_SCANCODE_D, true, true);
  bench.Step();
  EXPECT_EQ(player->GetAxis(MoveX), 0) << "a repetition is no press";
}

TEST_F(DeviceEvents, MoveNobodyWhileSomebodyTypes) {
  EventSystem ui;
  const auto field = Bench::Make("{name: 'Name', transform: {$type: 'RectTransform'}}")->AddComponent<InputField>();
  // Pressed before the field has the focus; the movement must stop once typing begins, though the
  // key isn't released.
  Key(SDL_SCANCODE_D, true);
  bench.Step();
  ui.SetSelected(&field->gameObject());
  ui.Submit();
  ui.Process();
  ASSERT_TRUE(field->isFocused());
  Key(SDL_SCANCODE_J, true);
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
  EXPECT_EQ(player->GetAxis(MoveX), 0);
  SDL_Event event{};
  event.type = SDL_TEXTINPUT;
  std::snprintf(event.text.text, sizeof event.text.text, "jo");
  devices->Handle(event);
  // Sent as a repetition, which counts for editing: "jo" becomes "j".
  Key(SDL_SCANCODE_BACKSPACE, true, true, SDLK_BACKSPACE);
  ui.Process();
  EXPECT_EQ(field->text(), "j");
  Key(SDL_SCANCODE_LEFT, true, false, SDLK_LEFT);
  ui.Process();
  EXPECT_EQ(field->caretPosition(), 0);
  Key(SDL_SCANCODE_DOWN, true, false, SDLK_DOWN);
  ui.Process();
  EXPECT_FALSE(field->isFocused()) << "that leads on to what stands below";
  bench.Step();
  // The field has lost the focus, so the keyboard reports keys again, and this one is still down.
  EXPECT_TRUE(package->keyboard()->GetButton(static_cast<int>(KeyCode::DownArrow)));
}

TEST_F(DeviceEvents, ClickButtonsWithMouseAndFinger) {
  EventSystem ui;
  const auto canvas = Bench::Make(R"({name: 'Canvas', transform: {$type: 'RectTransform'}, components: [{$type: 'Canvas'}],
    children: [{name: 'Lower', transform: {$type: 'RectTransform', anchorMin: [0, 0], anchorMax: [1, 0.5], sizeDelta: [0, 0]},
                components: [{$type: 'CanvasItem'}, {$type: 'Button'}]}]})");
  int clicks = 0;
  canvas->GetComponentInChildren<zarn::Button>()->onClick.Add([&] { ++clicks; });
  // The button fills the lower half. Mouse positions count from the top, so a quarter of the
  // height misses it and three quarters hit it, which makes one click.
  for (const int y : {Screen::height() / 4, Screen::height() * 3 / 4}) {  // from above
    for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      SDL_Event event{};
      event.type = type;
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = 100;
      event.button.y = y;
      devices->Handle(event);
    }
  }
  ui.Process();
  EXPECT_EQ(clicks, 1);
  // Finger positions are fractions of the screen and count from the top as well, so 0.75 lies on
  // the button.
  Finger(SDL_FINGERDOWN, 7, 0.5f, 0.75f);
  Finger(SDL_FINGERUP, 7, 0.5f, 0.75f);
  ui.Process();
  EXPECT_EQ(clicks, 2);
}

TEST_F(DeviceEvents, BeginAnewWithFingersThatWereForgotten) {
  Finger(SDL_FINGERDOWN, 1000, 0.5f, 0.5f);
  SDL_Event away{};
  away.type = SDL_WINDOWEVENT;
  away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  devices->Handle(away);
  EXPECT_EQ(Touches::touchCount(), 0);
  // The same id as before: since the finger was forgotten without being lifted, it must count as a
  // new touch.
  Finger(SDL_FINGERDOWN, 1000, 0.5f, 0.5f);
  EXPECT_EQ(Touches::touchCount(), 1);
  Finger(SDL_FINGERUP, 1000, 0.5f, 0.5f);
  EXPECT_EQ(Touches::touchCount(), 0);
}

TEST_F(DeviceEvents, NumberFingersFromZero) {
  const auto ids = [] {
    std::string text;
    for (const Touch& touch : Touches::touches()) text += std::to_string(touch.fingerId);
    return text;
  };
  Finger(SDL_FINGERDOWN, 1000, 0.5f, 0.25f);
  // Touch positions count from the bottom, so 0.25 from the top becomes 0.75 of the height.
  EXPECT_EQ(Touches::touches()[0].position, Vector2(Screen::width() * 0.5f, Screen::height() * 0.75f));
  Finger(SDL_FINGERDOWN, 1001, 0, 0, 0.25f);
  EXPECT_EQ(Touches::touches()[0].pressure, 1) << "the screen didn't tell";
  EXPECT_EQ(Touches::touches()[1].pressure, 0.25f);
  Finger(SDL_FINGERUP, 1000, 0.5f, 0.5f);
  // Gets the number 0 that has just become free, but stands at the end of the list, hence "10".
  Finger(SDL_FINGERDOWN, 1002, 0, 0);
  EXPECT_EQ(ids(), "10");
  // No finger with this id is down, so lifting it changes nothing.
  Finger(SDL_FINGERUP, 555, 0, 0);
  Finger(SDL_FINGERMOTION, 1001, 1, 1);
  EXPECT_EQ(Touches::touches()[0].position, Vector2(static_cast<float>(Screen::width()), 0));
  bench.Step();
  EXPECT_FALSE(package->lastActiveController()) << "a finger is no use of the mouse";

  // From here on the left mouse button acts as a further finger. It takes the next free number, 2,
  // and must not press the player's Attack.
  devices->mouseIsFinger = true;
  SDL_Event event{};
  event.type = SDL_MOUSEBUTTONDOWN;
  event.button.button = SDL_BUTTON_LEFT;
  devices->Handle(event);
  EXPECT_EQ(ids(), "102");
  event.type = SDL_MOUSEBUTTONUP;
  devices->Handle(event);
  EXPECT_EQ(ids(), "10");
  bench.Step();
  EXPECT_FALSE(player->GetButton(Attack));
}

}  // namespace
}  // namespace zarn::Plexin
