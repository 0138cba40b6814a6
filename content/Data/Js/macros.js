exports.default = {
  ApplyMacros(names) {
    for (const name of names) macros.add(name);
  },
};
