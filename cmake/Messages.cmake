# vantrel_messages(game/protocol): below a folder's own line. Makes C++ classes of the folder's *.proto files and compiles them
# into its library; #include "game/protocol/account.pb.h". A changed schema makes anew only itself and what imports it.
find_program(PROTOC protoc REQUIRED)

function(vantrel_messages folder)
  string(REPLACE "/" "_" name ${folder})
  set(made ${CMAKE_BINARY_DIR}/generated)
  file(GLOB_RECURSE schemas CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/${folder} ${folder}/*.proto)
  foreach(schema ${schemas})
    string(REGEX REPLACE "\\.proto$" ".pb" class ${made}/${folder}/${schema})
    add_custom_command(OUTPUT ${class}.cc ${class}.h
      COMMAND ${CMAKE_COMMAND} -E make_directory ${made}/${folder}
      COMMAND ${PROTOC} -I${CMAKE_SOURCE_DIR}/${folder} --cpp_out=${made}/${folder} --dependency_out=${class}.d
              ${CMAKE_SOURCE_DIR}/${folder}/${schema}
      DEPENDS ${folder}/${schema} DEPFILE ${class}.d COMMENT "Making classes of ${schema}" VERBATIM)
    target_sources(${name} PRIVATE ${class}.cc ${class}.h)
    set_source_files_properties(${class}.cc PROPERTIES COMPILE_OPTIONS -w)  # not our code: its warnings are not ours either
  endforeach()
  # The classes include each other by the schemas' own names.
  target_include_directories(${name} SYSTEM PUBLIC ${made} ${made}/${folder})
endfunction()
