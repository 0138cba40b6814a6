# Writes the files of shaders/ into a source, as texts that the program always has at hand.
set(text "#include \"engine/gfx/builtin_shaders.h\"\n\nnamespace zarn {\n\nnamespace {\n\nconst BuiltinShader all[] = {\n")
foreach(file IN LISTS SHADERS)
  get_filename_component(name ${file} NAME_WE)
  file(READ ${file} content)
  string(APPEND text "    {\"${name}\", R\"glsl(${content})glsl\"},\n")
endforeach()
file(READ ${PRELUDE} content)
string(APPEND text "};\n\n}  // namespace\n\nconst std::span<const BuiltinShader> builtinShaders = all;\n"
  "const std::string_view shaderPrelude = R\"glsl(${content})glsl\";\n\n}  // namespace zarn\n")
file(WRITE ${OUT} "${text}")
