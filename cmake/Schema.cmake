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

# The enumerations whose members schema/enums/ lists, as enums/<Name>.h, and their names at run time.
function(generate_enums result)
  file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/schema/enums/*.txt)
  set(folder ${CMAKE_BINARY_DIR}/generated/enums/enums)
  file(MAKE_DIRECTORY ${folder})
  set(outputs ${folder}/Names.cpp)
  foreach(list ${lists})
    get_filename_component(name ${list} NAME_WE)
    list(APPEND outputs ${folder}/${name}.h)
  endforeach()
  add_custom_command(OUTPUT ${outputs} COMMAND make-enums ${CMAKE_SOURCE_DIR}/schema/enums ${folder}
                     DEPENDS make-enums ${lists} COMMENT "Generating the enumerations" VERBATIM)
  set(${result} ${outputs} PARENT_SCOPE)
endfunction()
