# The programs find their data in ../content, seen from where they lie: links to the folders of content/.
file(GLOB folders LIST_DIRECTORIES true CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/*)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content)
foreach(folder ${folders})
  get_filename_component(name ${folder} NAME)
  file(CREATE_LINK ${folder} ${CMAKE_BINARY_DIR}/content/${name} SYMBOLIC)
endforeach()

# content/pictures/NAME.svg becomes drawn/NAME.png beside those links.
file(GLOB_RECURSE drawings CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/content/pictures
     ${CMAKE_SOURCE_DIR}/content/pictures/*.svg)
foreach(drawing ${drawings})
  string(REGEX REPLACE "svg$" png picture ${CMAKE_BINARY_DIR}/content/drawn/${drawing})
  add_custom_command(OUTPUT ${picture}
                     COMMAND ${CMAKE_SOURCE_DIR}/tools/draw-picture ${CMAKE_SOURCE_DIR}/content/pictures/${drawing} ${picture}
                     DEPENDS ${CMAKE_SOURCE_DIR}/content/pictures/${drawing} ${CMAKE_SOURCE_DIR}/tools/draw-picture
                     COMMENT "")
  list(APPEND pictures ${picture})
endforeach()
add_custom_target(pictures ALL DEPENDS ${pictures})
