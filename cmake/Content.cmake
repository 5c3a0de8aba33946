# The programs find their data in ../content, seen from where they lie: links to the folders of content/.
file(GLOB folders LIST_DIRECTORIES true CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/*)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content)
foreach(folder ${folders})
  get_filename_component(name ${folder} NAME)
  file(CREATE_LINK ${folder} ${CMAKE_BINARY_DIR}/content/${name} SYMBOLIC)
endforeach()

# tovik_made_content(FOLDER EXTENSION MADE_FOLDER MADE_EXTENSION TOOL [INCLUDED...]): beside those links, what the tool
# makes of each such file. The target has the folder's name.
function(tovik_made_content folder extension made_folder made_extension tool)
  set(from ${CMAKE_SOURCE_DIR}/content/${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*.${extension})
  foreach(source ${sources})
    string(REGEX REPLACE "${extension}$" ${made_extension} made ${CMAKE_BINARY_DIR}/content/${made_folder}/${source})
    add_custom_command(OUTPUT ${made} COMMAND ${tool} ${from}/${source} ${made} DEPENDS ${from}/${source} ${tool} ${ARGN}
                       COMMENT "")
    list(APPEND all ${made})
  endforeach()
  add_custom_target(${folder} ALL DEPENDS ${all})
endfunction()
tovik_made_content(pictures svg drawn png ${CMAKE_SOURCE_DIR}/tools/draw-picture)
tovik_made_content(sounds xml made-sounds wav make-sound)
file(GLOB shapes CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/models/*.shapes)
tovik_made_content(models model made-models made make-model ${shapes})
tovik_made_content(figures figure made-models made make-figure)

file(GLOB motions CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/figures/*.motions)
set(clips ${CMAKE_BINARY_DIR}/content/made-models/footballer-clips.json)
add_custom_command(OUTPUT ${clips} COMMAND make-catalogue ${clips} COMMENT ""
                   DEPENDS make-catalogue ${motions} ${CMAKE_SOURCE_DIR}/content/figures/footballer.figure)
add_custom_target(catalogue ALL DEPENDS ${clips})
