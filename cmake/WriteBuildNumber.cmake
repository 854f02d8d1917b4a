# Notes beside the program which sources it was built from, as the time of their last commit: by that
# number it knows what an older program has downloaded, and reports of crashes tell releases apart.
# Where there is no commit to ask, as in an archive, the files are as old as theirs was.
set(sources ${CMAKE_CURRENT_LIST_DIR}/..)
if(EXISTS ${sources}/.git)
  execute_process(COMMAND git log -1 --format=%ct WORKING_DIRECTORY ${sources}
                  OUTPUT_VARIABLE number OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
endif()
if(NOT number)
  file(TIMESTAMP ${sources}/CMakeLists.txt number "%s" UTC)
endif()
file(WRITE buildNumber.txt "${number}")
