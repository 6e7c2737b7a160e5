# In the installed headers #include "data/Units.h" becomes #include "zyncmd/data/Units.h": a program has a "data/" of
# its own.
file(GLOB_RECURSE files ${headers}/*.h ${headers}/*.def)
foreach(file ${files})
  file(READ ${file} text)
  string(REGEX REPLACE "#include \"(zyncmd/)?([a-z]+/)" "#include \"zyncmd/\\2" text "${text}")
  file(WRITE ${file} "${text}")
endforeach()
