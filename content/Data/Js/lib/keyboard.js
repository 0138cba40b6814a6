// Texts are typed by a keyboard, or by keys on the screen.

const erases = '←';  // the last sign

const {EInputSource} = CS.GameInputManager;
const hasKeyboard = () => [EInputSource.Keyboard, EInputSource.Mouse].includes(CS.GameInputManager.Instance.InputSource);

module.exports = {
  erases,
  // `place` is made of the template UI/Parts/Signs.
  labelKeys(place, signs, press) {
    [...signs, erases].forEach((sign, at) => {
      const key = place.Find(`Sign${at}`);
      key.Find('Label').GetComponent(CS.Label).text = sign;
      key.GetComponent(CS.Button).onClick.add(() => press(sign));
    });
  },
  // Whoever has a keyboard types at once.
  typeInto(field, group) {
    if (!hasKeyboard()) return;
    group.SetCurrentSelectable(field, false, false);
    if (!field.isFocused) CS.Moxa.UI.UIExtensions.ClickButton(field.transform);
  },
  // Clicks end the typing, too, and so do other keys, which lead away within moments.
  onEnter(window, act) {
    const {field, group} = window, isChosen = () => group.CurrentSelectable === field && CS.EventSystem.Current().selected === field.gameObject;
    field.onEndEdit.add(() => setTimeout(() => { if (!window.isLeft && !field.isFocused && isChosen()) act(); }, 100));
  },
};
