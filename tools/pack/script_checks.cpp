/*
 * Checks the game's scripts against what they refer to: other scripts, texts, stages, windows,
 * sounds and native members. FindScriptMistakes first gathers these as JSON objects whose keys are
 * the known names. It then lets the script engine parse every script, and only if all of them
 * parse does it run the JavaScript in checks, which searches their texts with patterns and returns
 * its finds as JSON. Both passes share one ScriptEnv, whose loader, Modules, serves scripts from
 * the gathered texts. Either way the result is a list of mistakes with path and line.
 */
#include "pack/script_checks.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "engine/script/script_env.h"
#include "pack/content_files.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

// Both cut from file names and added to references to get back to the file, so the two directions
// have to agree.
constexpr const char* templateEnding = ".template.json";

// Takes the texts of all scripts by their path, and objects with a member for each text of the game, each stage (true when
// its table has it, too), each window: {script, parts: {'Panel/Title': true}}, each sound, and each member that native code
// gives. Returns a list of {path, line, text} as JSON.
constexpr const char* checks = R"js((function (scripts, texts, stages, windows, sounds, natives) {
'use strict';

const mistakes = [], keys = Object.keys(texts), families = new Set(keys.map(key => key.split('.')[0]));
const blank = text => text.replace(/[^\n]/g, ' ');
const literal = text => text.replace(/[.$]/g, '\\$&');
const keywords = /^(this|super|import|true|false|null|new|const|let|var|class|function|async|await|typeof|void|delete|yield)$/;
const word = /(?<![\w$#]|(?<!\.\.)\.)[A-Za-z_$][\w$]*/g;

// Comments, texts, and patterns, of which quotes would look like the begin of a text.
const template = /`(?:[^`\\$]|\\[^]|\$(?!\{)|\$\{(?:[^{}`]|`[^`]*`|\{[^{}]*\})*\})*`/;
const pattern = /(?<=[(,=>:[!&|?{};]\s*)\/(?![/*])(?:[^/\\\n[]|\\.|\[(?:[^\]\\\n]|\\.)*\])+\/[a-z]*/;
const tokens = new RegExp(String.raw`\/\/.*|\/\*[^]*?\*\/|'(?:[^'\\\n]|\\.)*'|"(?:[^"\\\n]|\\.)*"|${template.source}|${pattern.source}`, 'g');
const gap = /\$\{((?:[^{}`]|`[^`]*`|\{[^{}]*\})*)\}/g;

// Nothing moves, and in templates the gaps are code.
function codeOf(text) {
  return text.replace(tokens, token => {
    if (token[0] !== '`') return blank(token);
    let code = '', end = 0;
    for (const {0: all, 1: inner, index} of token.matchAll(gap)) {
      code += `${blank(token.slice(end, index))}  ${codeOf(inner)} `;
      end = index + all.length;
    }
    return code + blank(token.slice(end));
  });
}

const codes = Object.fromEntries(Object.entries(scripts).map(([path, text]) => [path, codeOf(text)]));
const declared = new Set(Object.values(codes).flatMap(code => [...code.matchAll(/globalThis\.(\w+) =/g)].map(found => found[1])));
for (const name of ['exports', 'require', 'module', 'CS']) declared.add(name);

// What something is called anywhere, or was set. Members may come from a base, or from who uses them.
const members = new Set(Object.values(codes).flatMap(code => [...code.matchAll(word), ...code.matchAll(/(?<=\.)\w+(?=\s*(?:\W\W?)?=(?!=))/g)]).map(String));

// What the language itself gives to its objects
const ownNames = object => (object ? Object.getOwnPropertyNames(object) : []);
const builtIn = new Set(ownNames(globalThis).flatMap(name => {
  const value = globalThis[name];
  return value && /function|object/.test(typeof value) ? [name, ...ownNames(value), ...ownNames(value.prototype)] : [name];
}));

// Undefined where a module exports what it doesn't name.
function exportsOf(path) {
  const code = codes[path], whole = /module\.exports = (.)/.exec(code);
  if (!code || (whole && whole[1] !== '{') || /[(,]\s*(module\.)?exports\s*[,)]/.test(code)) return undefined;
  const names = new Set(['default', ...[...code.matchAll(/exports\.(\w+) =/g)].map(found => found[1])]);
  const parts = /[{([]|[})\]]|\.\.\.|(?<![\w.])(?:(?:get|set|async) )*\*?(\w+)(?=\s*[,:(}])/g;
  let depth = whole ? 0 : -1;
  for (const [part, name] of whole ? code.slice(whole.index + whole[0].length - 1).matchAll(parts) : []) {
    if ('{(['.includes(part)) ++depth;
    else if ('})]'.includes(part)) --depth;
    else if (depth === 1 && part === '...') return undefined;
    else if (depth === 1) names.add(name);
    if (depth === 0) break;
  }
  return names;
}

// The first part of "Moxa.UI.UIManager.Instance.Camera" that isn't there; values that only exist in play end the look.
function missingIn(path) {
  let at = CS;
  for (const name of path.split('.')) {
    if (!(name in at)) return name;
    let owner = at;
    while (owner && !Object.hasOwn(owner, name)) owner = Object.getPrototypeOf(owner);
    at = name === 'Instance' ? at.prototype : owner && Object.getOwnPropertyDescriptor(owner, name).value;
    if (at === null || !['object', 'function'].includes(typeof at)) return undefined;
  }
  return undefined;
}

const partsOf = list => list.split(',').map(part => part.trim().split(/\s*[:=]\s*/)).filter(([name]) => /^\w+$/.test(name));
const membersOf = (code, name) => [...code.matchAll(new RegExp(`(?<![\\w.$])${name}((?:\\??\\.\\w+)+)`, 'g'))]
  .map(({1: path, index}) => ({path: path.replaceAll('?', '').slice(1), index}));

class Script {
  constructor(path) {
    this.path = path;
    this.text = scripts[path];
    this.code = codes[path];
  }

  lineOf(index) { return this.text.slice(0, index).split('\n').length; }
  report(index, text) { mistakes.push({path: this.path, line: this.lineOf(index), text}); }

  check() {
    this.checkNames();
    this.checkOwnMembers();
    this.checkWindows();
    this.checkParts();
    this.checkPlaces();
    this.checkModules();
    this.checkNatives();
    this.checkTexts();
    this.checkMembers();
  }

  // A name that occurs once, where it is used, is declared nowhere.
  checkNames() {
    const places = new Map();
    for (const {0: name, index} of this.code.matchAll(word)) places.set(name, places.has(name) ? -1 : index);
    for (const [name, index] of places) {
      const after = this.code.slice(index + name.length);
      if (index < 0 || name in globalThis || declared.has(name) || keywords.test(name)) continue;
      const isCalled = after[0] === '(' && !/^\s*\{/.test(this.behind(index + name.length));
      if (/^\??\.\w|^\[/.test(after) || isCalled || this.isValue(index, after)) this.report(index, `there is no ${name}`);
    }
  }

  // What follows the bracket that is closed by the one for this one
  behind(open) {
    let depth = 0, end = open;
    do depth += {'(': 1, ')': -1}[this.code[end++]] ?? 0; while (depth > 0 && end < this.code.length);
    return this.code.slice(end);
  }

  // Behind an operator, or an argument of a call: what a function takes stands there, too, but before its body.
  isValue(index, after) {
    const before = this.code.slice(0, index);
    if (/^\s*(=>|\()/.test(after)) return false;
    if (/([=+\-/%<>!&|?]|\b(return|typeof|await|throw))\s*$/.test(before)) return true;
    const call = /(\w+)\s*\((?:[^()[\]{}]|\([^()]*\))*$/.exec(before);
    if (!call || !/[(,]\s*$/.test(before)) return false;
    const isCondition = /^(if|while|for|switch)$/.test(call[1]);
    return isCondition || !/^\s*(=>|\{)/.test(this.behind(before.indexOf('(', call.index)));
  }

  checkOwnMembers() {
    for (const {1: name, index} of this.code.matchAll(/(?<![\w$])this\.(\w+)/g)) {
      if (!members.has(name)) this.report(index, `nothing has a ${name}`);
    }
  }

  // Of others, where nothing else was told already
  checkMembers() {
    const told = mistakes.filter(({path}) => path === this.path).map(({line}) => line);
    for (const {1: name, index} of this.code.matchAll(/(?<!\bthis)\??\.([A-Za-z_]\w*)/g)) {
      const isKnown = members.has(name) || name in natives || builtIn.has(name);
      if (!isKnown && !told.includes(this.lineOf(index))) this.report(index, `nothing has a ${name}`);
    }
  }

  // Those that clicks open begin with a capital.
  checkWindows() {
    for (const {1: called, 2: opened, index} of this.text.matchAll(/Window\('(\w+)'|(?<=clicks = \{[^}]*: )'([A-Z]\w*)'/g)) {
      const name = called ?? opened;
      if (!(`${name}/${name}` in windows)) this.report(index, `there is no window ${name}`);
    }
  }

  // What a window's script shows and listens to, by the paths of its template.
  checkParts() {
    const own = Object.entries(windows).filter(([, {script}]) => script === this.path);
    const need = (path, index) => {
      const lacking = own.find(([, {parts}]) => !(path in parts));
      if (lacking) this.report(index, `the window ${lacking[0].split('/')[0]} has no ${path}`);
    };
    for (const {1: path, index} of this.text.matchAll(/this\.(?:find|lead|link|need|setText)\('([^']+)'(?!\)\?)/g)) need(path, index);
    for (const {1: field, 2: entries, index} of this.text.matchAll(/^(  (?:texts|clicks) = \{)([^}]*)\}/gm)) {
      for (const {1: path, 2: name, 3: value, index: at} of entries.matchAll(/(?:'([^'\n]+)'|(\w+)): (?:'([^'\n]+)')?/g)) {
        const place = index + field.length + at, isText = field.includes('texts');
        need(path ?? name, place);
        if (value && isText && !(value in texts)) this.report(place, `there is no text ${value}`);
        if (value && !isText && /^[a-z]/.test(value) && !members.has(value)) this.report(place, `nothing has a ${value}`);
      }
    }
  }

  // Scenes begin with a capital, places to fight don't.
  checkPlaces() {
    for (const {1: name, index} of this.text.matchAll(/\.enter\('([a-z]\w*)'\)/g)) {
      if (!(name in places)) this.report(index, `there is no place ${name}`);
    }
  }

  checkModules() {
    const use = /(?:\{([^{}]*)\}|(\w+)) = require\('([^']+)'\)(?!\.)|require\('([^']+)'\)(?:\.(\w+))?/g;
    for (const {1: parts, 2: name, 3: kept, 4: used, 5: member, index} of this.text.matchAll(use)) {
      const module = kept ?? used;
      if (module.startsWith('.') || /\S/.test(this.code[index]) === false) continue;
      if (!(module in scripts)) this.report(index, `there is no script ${module}`);
      const known = exportsOf(module);
      if (!known) continue;
      const wanted = parts ? partsOf(parts).map(([part]) => ({path: part, index})) : member ? [{path: member, index}] : [];
      const isAlone = name && !new RegExp(`(?<![\\w.$])${name}(?![\\w.?])(?! = require)`).test(this.code);
      for (const {path, index: place} of isAlone ? membersOf(this.code, name) : wanted) {
        const first = path.split('.')[0];
        if (!known.has(first)) this.report(place, `${module} exports no ${first}`);
      }
    }
  }

  checkNatives() {
    const look = (path, index) => {
      const missing = missingIn(path);
      if (missing) this.report(index, `CS.${path.slice(0, path.indexOf(missing) + missing.length)} isn't there`);
      return !missing;
    };
    for (const {path, index} of membersOf(this.code, 'CS')) look(path, index);
    for (const {1: parts, 2: outer, index} of this.code.matchAll(/\{([^{}]*)\} = CS((?:\.\w+)*)(?![\w.([?])/g)) {
      for (const [name, alias = name] of partsOf(parts)) {
        const path = `${outer}.${name}`.slice(1);
        if (look(path, index)) for (const use of membersOf(this.code, alias)) look(`${path}.${use.path}`, use.index);
      }
    }
  }

  // What is translated, and whatever else begins like a key. Gaps of templates may hold anything.
  checkTexts() {
    for (const {0: token, index} of this.text.matchAll(tokens)) {
      const key = token.slice(1, -1), isTranslated = /\b(translate|fill)\($/.test(this.text.slice(0, index));
      const isKey = /^\w+(\.\w+)+$/.test(key) && families.has(key.split('.')[0]);
      if (token[0] === "'" && (isTranslated || isKey) && !(key in texts)) this.report(index, `there is no text ${key}`);
      if (/^'(sfx|vo|bgm)_\w+'$/.test(token) && !(key in sounds)) this.report(index, `there is no sound ${key}`);
      if (token[0] !== '`' || !isTranslated) continue;
      const like = new RegExp(`^${key.split(gap).filter((_, place) => place % 2 === 0).map(literal).join('.+')}$`);
      if (!keys.some(one => like.test(one))) this.report(index, `there is no text like ${key}`);
    }
  }
}

const listOfPlaces = 'lib/places', places = codes[listOfPlaces] ? require(listOfPlaces) : {};
for (const path of Object.keys(codes)) new Script(path).check();
for (const [name, {Stage}] of Object.entries(places)) {
  const script = new Script(listOfPlaces), index = script.text.search(new RegExp(`\\b${name}:`));
  if (Stage && !stages[Stage]) script.report(index, Stage in stages ? `SceneStageBase has no row ${Stage}` : `there is no stage ${Stage}`);
  for (const key of [`place.${name}.Name`, `place.${name}.Goal`]) if (!(key in texts)) script.report(index, `there is no text ${key}`);
}
return JSON.stringify(mistakes);
}))js";

// Path without ending: the text, or true.
Json AssetsBelow(const fs::path& folder, std::string_view ending, bool withText) {
  // The result serves as a set: the checks mostly ask whether a name is a member. Texts are kept
  // only where the caller has to read them, as for scripts and languages.
  Json files = Json::Object();
  for (const fs::path& file : FilesBelow(folder)) {
    // The generic form has '/' on every platform, as have the paths that scripts give to require.
    std::string name = file.lexically_relative(folder).generic_string();
    if (!name.ends_with(ending)) continue;
    // Cuts at the first dot of the whole relative path, so "Shop/Shop.template.json" becomes
    // "Shop/Shop". A dot in the name of a folder would cut there already.
    name.resize(name.find('.'));
    files.Set(name, withText ? Json(TextOf(file)) : Json(true));
  }
  return files;
}

// Without one of its own, an object is called like the template that it begins as.
std::string NameOf(const Json& object) {
  const Json* name = object.Find("name");
  // A reference has no ending, so its last part is the name: "UI/Prefab/Button" gives "Button".
  return name != nullptr ? name->ToText() : fs::path(object["template"].ToText()).filename().string();
}

// The paths of all parts of a template, as `Transform::Find` takes them.
void AddParts(Json& parts, const fs::path& content, const Json& object, const std::string& above) {
  // The template's children stand directly below this object, so they get the same beginning of
  // their paths. The call also follows a template that itself begins as another.
  if (const Json* beginning = object.Find("template"))
    AddParts(parts, content, JsonOf(content / (beginning->ToText() + templateEnding)), above);
  // These come on top of what the template brought. A part that both have gives the same path, and
  // it is simply set to true again.
  for (const Json& child : object["children"].Items()) {
    const std::string path = above + NameOf(child);
    parts.Set(path, true);
    // For a child "Title" below "Panel/" this goes on with "Panel/Title/". If the child begins as
    // a template, the parts of that one land there, too.
    AddParts(parts, content, child, path + "/");
  }
}

// Tells for each window which script drives it and which parts it has. The keys keep their folder,
// so the window that scripts open as 'Shop' is found as "Shop/Shop".
Json FindWindows(const fs::path& content) {
  const fs::path folder = content / "UI/Prefab/Window";
  Json windows = AssetsBelow(folder, templateEnding, false);
  for (const auto& [name, _] : Json(windows).Members()) {
    const Json root = JsonOf(folder / (name + templateEnding));
    Json window = Json::Object(), parts = Json::Object();
    for (const Json& component : root["components"].Items()) {
      // The script's path sits in whichever component has this member. A window without one gets
      // no script, so checkParts never matches it to a script, but it still counts as a window
      // that can be opened.
      if (const Json* script = component.Find("m_jsPath")) window.Set("script", *script);
    }
    // Paths begin below the root, whose own name is left out: a Title in a Panel is "Panel/Title".
    AddParts(parts, content, root, "");
    window.Set("parts", parts);
    windows.Set(name, window);
  }
  return windows;
}

// A stage has two ways to be wrong, which the value keeps apart: no member means that there is no
// such stage, and false means that the stage exists but SceneStageBase has no row for it. The
// checks word their message accordingly.
Json FindStages(const fs::path& content) {
  Json stages = AssetsBelow(content / "GamePlay/Map/SceneLogics", templateEnding, false);
  const Json rows = JsonOf(content / "Data/Xlsx/SceneStageBase.json");
  for (const auto& [name, _] : Json(stages).Members()) {
    // Idx is compared with the whole path below SceneLogics, not only with the last part of it.
    const auto hasName = [&](const Json& row) { return row["Idx"].ToText() == name; };
    stages.Set(name, std::ranges::any_of(rows.Items(), hasName));
  }
  return stages;
}

// Of native classes, and of the settings that scripts read.
Json NamesOfMembers(const fs::path& content) {
  // One flat set for all types: checkMembers sees only the name behind a dot and can't tell which
  // object it belongs to. A name that any type has is therefore accepted on every object.
  Json names = Json::Object();
  for (const fs::path& file : FilesBelow(content / "Data/ConfigJson")) {
    const Json settings = JsonOf(file);
    // Only the outermost members of each settings file are taken; names nested deeper don't count
    // as known through this.
    for (const auto& [name, _] : settings.Members()) names.Set(name, true);
  }
  for (const Type* type : AllTypes()) {
    for (const Field& field : type->fields) names.Set(std::string(field.name), true);
    for (const Method& method : type->methods) names.Set(std::string(method.name), true);
    for (const Enumerator& enumerator : type->enumerators) names.Set(std::string(enumerator.name), true);
    // Scripts write native types with their full path, so every part of it has to be known:
    // "Moxa.UI.UIManager" gives Moxa, UI and UIManager.
    for (const std::string_view part : Split(type->fullName, ".")) names.Set(std::string(part), true);
  }
  return names;
}

// Lets require find scripts in the JSON that was already gathered, instead of on disk. The checks
// need it to load 'lib/places' and go through its entries.
class Modules : public IScriptLoader {
 public:
  explicit Modules(const Json& texts) : texts(texts) {}
  // The keys have no ending, so require('lib/places') finds what was read from lib/places.js.
  bool FileExists(const std::string& path) override { return texts.Has(path); }
  std::optional<std::string> ReadFile(const std::string& path, std::string&) override { return texts[path].ToText(); }
  // Scripts are run as CommonJS, with exports, require and module, which is also how
  // FindSyntaxError wraps them.
  bool IsESM(const std::string&) override { return false; }

 private:
  // Only refers to the scripts, so their owner has to outlive the environment that holds this
  // loader. In FindScriptMistakes they are declared before it and thus destroyed after it.
  const Json& texts;
};

using Mistake = ContentPacker::Mistake;

// Where a text is no JavaScript. The engine tells "what\nchunk:line".
std::optional<Mistake> FindSyntaxError(ScriptEnv& env, const std::string& path, const std::string& text) {
  // The name goes into Eval and comes back in the error, where it marks the line number, so both
  // uses have to share it.
  constexpr std::string_view chunk = "syntax";
  try {
    // The script becomes the body of a function that is never called, so it is parsed but not run.
    // Its text starts on the line of the bracket, which keeps its line numbers unchanged. The line
    // break at the end keeps a last line with a // comment from swallowing the closing brackets.
    env.Eval("(function (exports, require, module) {" + text + "\n})", std::string(chunk));
    return std::nullopt;
  } catch (const ScriptError& error) {
    const std::string what = error.what(), place = "\n" + std::string(chunk) + ":";
    const size_t at = what.find(place);
    // For "Unexpected token\nsyntax:12" the number behind the mark is read, and atoi stops at the
    // first character that is no digit. Without the mark the line is 0.
    const int line = at == what.npos ? 0 : std::atoi(what.c_str() + at + place.size());
    // Only the first line of the error is told, since the place has its own fields.
    return Mistake{"Data/Js/" + path, line, what.substr(0, what.find('\n'))};
  }
}

}  // namespace

// Gathers everything before it looks at a script, since a script may refer to any of it.
std::vector<Mistake> FindScriptMistakes(const fs::path& content) {
  const Json scripts = AssetsBelow(content / "Data/Js", "js", true);
  const Json stages = FindStages(content);
  const Json windows = FindWindows(content);
  const Json languages = AssetsBelow(content / "Data/Localization", ".strings.json", true);
  Json texts = Json::Object();
  // All languages go into one object, so a key counts as known when at least one language has it.
  // Differences between the languages are not told here.
  for (const auto& [name, language] : languages.Members()) {
    try {
      const Json one = Json::Parse(language.ToText());
      for (const auto& [key, text] : one.Members()) texts.Set(key, text);
    } catch (const JsonError&) {  // told where it is packed
    }
  }
  Json sounds = Json::Object();
  for (const std::string& cue : FindCues(content)) sounds.Set(cue, true);
  // Made once and used for both passes, so that scripts are parsed by the same engine that later
  // runs the checks.
  const Ref<ScriptEnv> env = MakeRef<ScriptEnv>(std::make_shared<Modules>(scripts));
  std::vector<Mistake> mistakes;
  // Goes on after a script that doesn't parse, so that one run tells the syntax mistakes of all
  // scripts.
  for (const auto& [path, text] : scripts.Members()) {
    if (const auto mistake = FindSyntaxError(*env, path, text.ToText())) mistakes.push_back(*mistake);
  }
  if (!mistakes.empty()) return mistakes;  // the rest would only follow from them
  // The source is one function expression, so Eval gives the function itself. It works on two
  // forms of each script: text as written, and code, in which comments, strings and patterns are
  // replaced by blanks of the same length. An index found in one is thus valid in the other, and
  // lines can be counted in either. checkNames goes by frequency: a name that occurs twice in a
  // script passes as declared. checkMembers has to stay last, because it skips lines for which the
  // other checks have already told something.
  const AnyFunction find = env->Eval<AnyFunction>(checks, "script_checks");
  // The arguments go by position, so their order has to be that of the function's parameters:
  // scripts, texts, stages, windows, sounds, natives. The answer comes back as JSON text, so no
  // script object has to be read from C++.
  const Json found =
      Json::Parse(find(std::vector<Any>{scripts, texts, stages, windows, sounds, NamesOfMembers(content)}).ToText());
  // The checks know scripts by their path below Data/Js, as require does. The folder is put back
  // here, as in FindSyntaxError, so that a mistake names the asset by its full path.
  for (const Json& mistake : found.Items())
    mistakes.push_back({"Data/Js/" + mistake["path"].ToText(), mistake["line"].ToInt(), mistake["text"].ToText()});
  return mistakes;
}

}  // namespace zarn
