# How libraries and modules are made from their folders.

set(KIV_MODULES ${CMAKE_BINARY_DIR}/arx)
set(KIV_MODULE_NAMES) # in the order of loading
set(KIV_LAYERS)       # folders, from the bottom to the top

# kiv_sources(target file...): most of a source's time goes into the headers that it shares with its
# neighbours, so up to eight of one folder are compiled together. Their file-local names must differ.
function(kiv_sources target)
  target_sources(${target} PRIVATE ${ARGN})
  set_target_properties(${target} PROPERTIES UNITY_BUILD ${KIV_UNITY} UNITY_BUILD_MODE GROUP)
  foreach(source ${ARGN})
    get_filename_component(folder ${source} DIRECTORY)
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${folder})
    string(MAKE_C_IDENTIFIER ${folder} folder)
    list(LENGTH seen_${folder} before)
    list(APPEND seen_${folder} ${source})
    math(EXPR batch "${before} / 8")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}_${batch})
  endforeach()
endfunction()

# kiv_library(name FOLDER folder USES library... LAYERS subfolder...): a shared library of all sources below
# the folder. The files of folder/pictures/ are built in, as ":/folder/file".
function(kiv_library name)
  cmake_parse_arguments(the "" FOLDER "USES;LAYERS" ${ARGN})
  add_library(${name} SHARED)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${the_FOLDER}/*.cpp)
  kiv_sources(${name} ${sources})
  target_link_libraries(${name} PUBLIC ${the_USES})
  if(NOT KIV_SANITIZE)
    target_link_options(${name} PRIVATE LINKER:--no-undefined) # a command without a handler stops the build
  endif()

  file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${the_FOLDER}/pictures/*)
  if(pictures)
    qt_add_resources(${name} ${name}_pictures PREFIX /${the_FOLDER} BASE ${the_FOLDER}/pictures FILES ${pictures})
  endif()

  list(REVERSE the_LAYERS)
  list(TRANSFORM the_LAYERS PREPEND ${the_FOLDER}/)
  set(KIV_LAYERS ${KIV_LAYERS} ${the_FOLDER} ${the_LAYERS} PARENT_SCOPE)
endfunction()

# kiv_module(name USES library... LAYERS subfolder...): the folder `name` as a module that the program loads
# at its start. Later modules may use it; the tests below tests/name/ do.
macro(kiv_module name)
  kiv_library(${name} FOLDER ${name} ${ARGN})
  set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX ".arx" LIBRARY_OUTPUT_DIRECTORY ${KIV_MODULES})
  list(APPEND KIV_MODULE_NAMES ${name})
endmacro()

# Writes the list that tells the core module which others to load. It is installed with the data.
function(kiv_module_list)
  list(REMOVE_ITEM KIV_MODULE_NAMES kivadd)
  list(TRANSFORM KIV_MODULE_NAMES APPEND ".arx\n")
  list(JOIN KIV_MODULE_NAMES "" lines)
  file(GENERATE OUTPUT ${KIV_MODULES}/UserArx.dat CONTENT "${lines}")
endfunction()
