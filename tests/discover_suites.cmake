# Run by CTest: adds a test for each suite of `program`. Starting a process for each case took longer than the cases.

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
    # The longest start first, so that a run does not end with a few long ones on a few cores.
    set_tests_properties(${suite} PROPERTIES WORKING_DIRECTORY ${folder} COST ${cases})
  endif()
endforeach()
