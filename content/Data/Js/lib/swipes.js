// Touch controls without buttons: one thumb walks, the other taps and swipes, and leaves a trail.

const {CommandManager, InputCmd} = CS;
const {LockFlag} = CS.Moxa.Input;
const {TrailGraphic, UIExtensions} = CS.Moxa.UI;

const first = 0;  // player
let way = new CS.Vector2(0, 0);  // that the thumb shows him

const input = () => CS.GameInputManager.Instance;

function press(command, isPressed, direction) {
  if (command !== InputCmd.Move) input().ResolveActorButton(first, command, isPressed, direction, false);
}

// It comes in pixels.
function steer(command, {x, y}) {
  const length = Math.hypot(x, y) || 1;
  if (command !== InputCmd.Move) return;
  way = new CS.Vector2(x / length, y / length);
  input().ResolveActorAxis(first, way, false);
}

// The thumb may have stayed where it was while nobody listened.
function steerOn(locks) {
  if (locks === LockFlag.None) input().ResolveActorAxis(first, way, false);
}

exports.Swipes = class Swipes {
  constructor(place) { this.place = place; }

  show(hero) {
    if (this.place.activeSelf) return;
    this.place.SetActive(true);
    const area = this.place.GetComponentInChildren(CS.BattleSkillGestureOmni), trail = this.place.GetComponentInChildren(TrailGraphic);
    area.Init(hero);
    UIExtensions.BindDragEvent(area.transform, ({position, pressCamera}) => trail.AddNode(trail.transform.ScreenToLocal(position, pressCamera)));
    CommandManager.Instance.InputPressStateChanged.add(press);
    CommandManager.Instance.InputDirChanged.add(steer);
    input().OnActorLockFlagChange.add(steerOn);
  }

  hide() {
    if (!this.place.activeSelf) return;
    this.place.SetActive(false);
    CommandManager.Instance?.InputPressStateChanged.remove(press);
    CommandManager.Instance?.InputDirChanged.remove(steer);
    input()?.OnActorLockFlagChange.remove(steerOn);
  }
};
