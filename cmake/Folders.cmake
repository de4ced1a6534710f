# The folders build themselves: a new .cpp file or a new folder with a CMakeLists.txt is found by the
# next configure, so no list of files is ever edited by two people at once.

# An object library of every .cpp of the calling folder, collected under the given part of the product.
function(brennick_folder part name)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(NOT sources)
    return()
  endif()
  add_library(${part}_${name} OBJECT ${sources})
  foreach(library ${ARGN})
    target_link_libraries(${part}_${name} PRIVATE ${library})
  endforeach()
  set_property(GLOBAL APPEND PROPERTY BRENNICK_${part} ${part}_${name})
endfunction()

# Every folder below the calling one that has a CMakeLists.txt.
function(brennick_subfolders)
  file(GLOB lists CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*/CMakeLists.txt)
  foreach(list ${lists})
    get_filename_component(folder ${list} DIRECTORY)
    add_subdirectory(${folder})
  endforeach()
endfunction()

# The objects that brennick_folder collected for a part.
function(brennick_objects part out)
  get_property(folders GLOBAL PROPERTY BRENNICK_${part})
  set(objects)
  foreach(folder ${folders})
    list(APPEND objects $<TARGET_OBJECTS:${folder}>)
  endforeach()
  set(${out} ${objects} PARENT_SCOPE)
endfunction()
