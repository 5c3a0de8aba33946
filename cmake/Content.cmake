# The programs find their data in ../content, seen from where they lie: links to the folders of content/.
file(GLOB folders LIST_DIRECTORIES true CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/*)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/content)
foreach(folder ${folders})
  get_filename_component(name ${folder} NAME)
  file(CREATE_LINK ${folder} ${CMAKE_BINARY_DIR}/content/${name} SYMBOLIC)
endforeach()
