// Texts as messages hold bytes in their JSON form.

const digits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';

function encode(text) {
  const bytes = [...unescape(encodeURIComponent(text))].map(c => c.charCodeAt(0));
  let result = '';
  for (let i = 0; i < bytes.length; i += 3) {
    const [a, b = 0, c = 0] = bytes.slice(i, i + 3);
    const four = [a >> 2, (a & 3) << 4 | b >> 4, (b & 15) << 2 | c >> 6, c & 63].map(digit => digits[digit]).join('');
    result += four.slice(0, Math.min(4, bytes.length - i + 1)).padEnd(4, '=');
  }
  return result;
}

function decode(text) {
  let bits = 0, count = 0, bytes = '';
  for (const c of text.replace(/=+$/, '')) {
    bits = (bits << 6 | digits.indexOf(c)) & 0xffff;
    count += 6;
    if (count < 8) continue;
    count -= 8;
    bytes += String.fromCharCode(bits >> count & 255);
  }
  return decodeURIComponent(escape(bytes));
}

module.exports = {encode, decode};
