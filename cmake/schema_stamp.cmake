# cmake -DOUTPUT=header -DFILES=a;b -P schema_stamp.cmake: writes the stamp of the files' contents.
foreach(file ${FILES})
  file(SHA256 ${file} digest)
  string(APPEND digests ${digest})
endforeach()
string(SHA256 stamp "${digests}")
string(SUBSTRING ${stamp} 0 16 stamp)
file(WRITE ${OUTPUT} "#pragma once\n\n#define TORVIC_SCHEMA \"${stamp}\"\n")
