const {JsUtil} = CS.Js;

// Numbers beyond what a double holds exactly are texts in JSON.
function plain(key, value) {
  if (typeof value === 'bigint') return value.toString();
  if (value instanceof Map) return Object.fromEntries(value);
  if (value instanceof Set) return [...value];
  return value;
}

const toJson = value => JSON.stringify(value, plain);
const fromJson = text => JSON.parse(text);

// A message is a plain object; the name of its type stands in `$type`.
function encode(message) {
  const {$type, ...fields} = message;
  return JsUtil.EncodeMessage($type, toJson(fields));
}

function decode(typeName, bytes) {
  return Object.assign(fromJson(JsUtil.DecodeMessage(typeName, bytes)), {$type: typeName});
}

// What scripts alone read needs no message of the schema. Letters beyond Latin ones don't fit.
const toBytes = value => Uint8Array.from(toJson(value), letter => letter.charCodeAt(0));
const fromBytes = bytes => fromJson(String.fromCharCode(...new Uint8Array(bytes)));

module.exports = {toJson, fromJson, encode, decode, toBytes, fromBytes};
