// What the player must answer before going on. One question after the other, in the window "Message".

const {UIManager} = CS.Moxa.UI;

const questions = [];

const show = () => UIManager.Instance.AcquireWindow('Message');

// Resolves with whether it was yes. Without a text for no there is only one answer. Where a yes loses something, no is chosen.
function ask(text, no, isLoss = false) {
  return new Promise(resolve => {
    questions.push({text, no, isLoss, resolve});
    if (questions.length === 1) show();
  });
}

module.exports = {
  ask,
  current: () => questions[0],
  answer(isYes) {
    questions.shift()?.resolve(isYes);
    return questions.length > 0;  // there is another one
  },
};
