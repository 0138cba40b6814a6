// A short film shows what a stumper can do, when the hero meets the first one.

const book = require('lib/book');
const narrator = require('lib/narrator');

const film = 'Meeting';
const films = () => CS.CustomTimeline.CinemaManager.Instance;

const isShown = () => Boolean(films()?.IsCinemaExist(film));
function skip() { if (isShown()) films().StopCinema(film); }

function show(stumper) {
  stumper.TagMgr.AppendTag('met');
  const cinema = films();
  if (!cinema.LoadCinema(film, true)) return;
  narrator.interrupt();
  const hear = (name, told) => { if (name === 'CsCinema') book.meet(+told.split(' ')[2]); };
  CS.JsManager.Instance.OnCsEvent.add(hear);
  const goOn = () => {
    cinema.FinishCallback.remove(goOn);
    CS.JsManager.Instance.OnCsEvent.remove(hear);
    narrator.goOn();
  };
  cinema.FinishCallback.add(goOn);
  cinema.InitCinemaControl(film);
  cinema.InitCinemaDirector(film);
  cinema.PlayCinema(film);
}

module.exports = {isShown, skip, show};
