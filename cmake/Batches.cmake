# Sources are compiled in batches, because reading the headers costs more than the code itself. A file's batch follows
# from its folder and a hash of its name, so a new file regroups nothing. Batches include their files by relative path,
# so the compiler cache also hits from another checkout.
option(KNIGHT_BATCHES "Compile sources in batches (off for clang-tidy and clangd)" ON)
set(BATCHES_PER_FOLDER 4)

# Sets `out` to the units that compile every .cpp below `folder`, but for the files named after it.
function(batch_sources out folder)
  file(GLOB_RECURSE sources RELATIVE ${PROJECT_SOURCE_DIR} CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/${folder}/*.cpp)
  if(ARGN)
    list(REMOVE_ITEM sources ${ARGN})
  endif()
  if(NOT KNIGHT_BATCHES)
    list(TRANSFORM sources PREPEND ${PROJECT_SOURCE_DIR}/)
    set(${out} ${sources} PARENT_SCOPE)
    return()
  endif()

  set(batches "")
  foreach(source IN LISTS sources)
    cmake_path(GET source PARENT_PATH parent)
    cmake_path(GET source FILENAME name)
    string(MD5 hash ${name})
    string(SUBSTRING ${hash} 0 4 hash)
    math(EXPR number "0x${hash} % ${BATCHES_PER_FOLDER}")
    string(MAKE_C_IDENTIFIER "${parent}_${number}" batch)
    list(APPEND batches ${batch})
    string(APPEND text_${batch} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES batches)

  set(units "")
  foreach(batch IN LISTS batches)
    set(unit ${PROJECT_BINARY_DIR}/batches/${batch}.cpp)
    file(CONFIGURE OUTPUT ${unit} CONTENT "${text_${batch}}" @ONLY)
    list(APPEND units ${unit})
  endforeach()
  set(${out} ${units} PARENT_SCOPE)
endfunction()
