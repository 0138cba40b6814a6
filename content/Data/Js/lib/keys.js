// Leads keys and controllers through the controls of a window, from the first to the last and round again. What is
// chosen shows only to those who use them.

const {Action} = CS.PlexinConsts;
const {MoveDirection, Plexin} = CS;

const firstRepeat = 0.4, nextRepeat = 0.15;  // seconds for which a direction is held

const input = () => Plexin.Package.Instance();
const events = () => CS.EventSystem.Current();

const isPointing = () => {
  const {lastActiveController} = input();
  return !lastActiveController || lastActiveController.type === Plexin.ControllerType.Mouse;
};

function directionOf(player) {
  const x = player.GetAxis(Action.NavigateX), y = player.GetAxis(Action.NavigateY);
  if (Math.max(Math.abs(x), Math.abs(y)) < 0.5) return MoveDirection.None;
  if (Math.abs(x) > Math.abs(y)) return x > 0 ? MoveDirection.Right : MoveDirection.Left;
  return y > 0 ? MoveDirection.Up : MoveDirection.Down;
}

class Keys {
  chosen = 0;
  direction = MoveDirection.None;
  wait = 0;

  constructor(window) {
    this.window = window;
    this.controls = [...window.GetComponentsInChildren(CS.Selectable)].filter(control => control.interactable);
    const byHand = new CS.Navigation();
    byHand.mode = CS.Navigation.Mode.None;
    for (const control of this.controls) control.navigation = byHand;
  }

  begin() { this.chosen = 0; }

  show() { events().selected = isPointing() ? null : this.controls[this.chosen]?.gameObject ?? null; }

  update(seconds) {
    const player = input().GetPlayer(CS.PlexinConsts.Player.Player1);
    const direction = directionOf(player);
    this.wait = direction === this.direction ? this.wait - seconds : 0;
    if (direction !== MoveDirection.None && this.wait <= 0) {
      this.wait = direction === this.direction ? nextRepeat : firstRepeat;
      this.move(direction);
    }
    this.direction = direction;
    this.show();
    if (player.GetButtonDown(Action.Confirm)) events().Submit();
    if (player.GetButtonDown(Action.Cancel)) this.window.Back();
  }

  move(direction) {
    const {length} = this.controls;
    if (direction === MoveDirection.Up) this.chosen = (this.chosen + length - 1) % length;
    else if (direction === MoveDirection.Down) this.chosen = (this.chosen + 1) % length;
    else events().Navigate(direction);
    CS.Moxa.Sonavox.SonavoxAudioManager.Instance.PlaySoundUI('sfx_ui_03');
  }
}

module.exports = {Keys};
