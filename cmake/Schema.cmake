# Has the plug-in of tools/protocol write the code for every file of schema/, and names the files
# that come out of it. Only those whose text changes are built again.
find_package(Protobuf REQUIRED)

function(generate_protocol result)
  file(GLOB schema CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/*.proto)
  set(files Messages.h Messages.cpp)
  foreach(file ${schema})
    get_filename_component(name ${file} NAME_WE)
    if(NOT name STREQUAL "options")
      list(APPEND files ${name}.h ${name}.cpp)
      list(APPEND inputs ${file})
    endif()
  endforeach()

  set(folder ${CMAKE_BINARY_DIR}/generated/protocol/protocol)
  set(fresh ${CMAKE_BINARY_DIR}/generated/protocol/fresh)
  file(MAKE_DIRECTORY ${folder} ${fresh})
  list(TRANSFORM files PREPEND ${folder}/ OUTPUT_VARIABLE outputs)
  add_custom_command(
    OUTPUT ${outputs}
    COMMAND protobuf::protoc --plugin=$<TARGET_FILE:protoc-gen-records> --records_out=${fresh}
            -I${CMAKE_SOURCE_DIR}/schema ${inputs}
    COMMAND ${CMAKE_COMMAND} -E chdir ${fresh} ${CMAKE_COMMAND} -E copy_if_different ${files} ${folder}
    DEPENDS protoc-gen-records ${schema}
    COMMENT "Generating the protocol"
    VERBATIM)
  set(${result} ${outputs} PARENT_SCOPE)
endfunction()
