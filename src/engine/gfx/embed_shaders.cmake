# Writes the files of shaders/ into a source, as texts that the program always has at hand. Their names are their
# paths: "Hidden/Moxa/BlitCopy".
set(text "#include \"engine/gfx/builtin_shaders.h\"\n\nnamespace zarn {\n\nnamespace {\n\nconst BuiltinShader all[] = {\n")
foreach(file IN LISTS SHADERS)
  file(RELATIVE_PATH name ${ROOT} ${file})
  string(REPLACE ".shader" "" name ${name})
  file(READ ${file} content)
  string(APPEND text "    {\"${name}\", R\"glsl(${content})glsl\"},\n")
endforeach()
file(READ ${PRELUDE} content)
string(APPEND text "};\n\n}  // namespace\n\nconst std::span<const BuiltinShader> builtinShaders = all;\n"
  "const std::string_view shaderPrelude = R\"glsl(${content})glsl\";\n\n}  // namespace zarn\n")
file(WRITE ${OUT} "${text}")
