# precompile(TARGET HEADER): compiles HEADER once for all sources of the target, which halves the time that most
# of them take. The sources still include what they use. HEADER should only include what rarely changes.
function(precompile target header)
  string(REPLACE / - output ${header}.pch)
  string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
  separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
  get_directory_property(options COMPILE_OPTIONS)
  if(NOT TARGET ${output})
    add_custom_command(
      OUTPUT ${CMAKE_BINARY_DIR}/${output}
      COMMAND ${PROJECT_SOURCE_DIR}/cmake/precompile ${output} ${CMAKE_CXX_COMPILER} ${flags} ${options} -std=c++20
        -pthread -I${PROJECT_SOURCE_DIR}/src -fpch-instantiate-templates -Xclang -fno-pch-timestamp
        -x c++-header ${PROJECT_SOURCE_DIR}/${header}
      DEPENDS ${PROJECT_SOURCE_DIR}/${header} ${PROJECT_SOURCE_DIR}/cmake/precompile
      DEPFILE ${CMAKE_BINARY_DIR}/${output}.d VERBATIM
      WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
    add_custom_target(${output} DEPENDS ${CMAKE_BINARY_DIR}/${output})
  endif()
  add_dependencies(${target} ${output})
  target_compile_options(${target} PRIVATE "SHELL:-include-pch ${output}")
  get_target_property(sources ${target} SOURCES)
  set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${output})
endfunction()
