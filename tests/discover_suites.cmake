# CTest runs this file, which adds a test for each suite of `program`. If each case were a test, starting the processes
# would take longer than the cases themselves.

if(NOT EXISTS ${program})
  add_test(${program}_NOT_BUILT ${program})
  return()
endif()

execute_process(COMMAND ${program} --gtest_list_tests WORKING_DIRECTORY ${folder}
                OUTPUT_VARIABLE listing COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCHALL "[^\n]+" lines "${listing}")
set(suite "")
foreach(line IN LISTS lines)
  if(line MATCHES "^([^ ]+)\\.( .*)?$")
    set(suite ${CMAKE_MATCH_1})
    set(cases 0)
    add_test(${suite} ${program} --gtest_brief=1 --gtest_filter=${suite}.*)
  elseif(suite)
    math(EXPR cases "${cases} + 1")
    # CTest starts the tests with the highest cost first. Otherwise, a few long tests at the end could leave cores idle.
    set_tests_properties(${suite} PROPERTIES WORKING_DIRECTORY ${folder} COST ${cases})
  endif()
endforeach()
