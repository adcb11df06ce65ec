# Writes a sum over the files SOURCES into the C++ file TARGET.
foreach(source ${SOURCES})
  file(MD5 ${source} sum)
  string(APPEND sums ${sum})
endforeach()
string(MD5 sum ${sums})
file(WRITE ${TARGET} "extern const char kSumOfSources[] = \"${sum}\";\n")
