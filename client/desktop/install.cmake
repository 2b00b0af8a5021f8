# `cmake --install` puts the programs with their resources into one folder, and the client into the desktop's menus.
set(id com.ombrivantel.sc2-chat)
set(home lib/ombrivantel)

install(TARGETS ombrivantel-app ombrivantel-sign-in DESTINATION ${home})
install(DIRECTORY ${PROJECT_SOURCE_DIR}/resources DESTINATION ${home} PATTERN art EXCLUDE)

foreach(size 16 24 32 48 64 128 256)
    install(FILES ${PROJECT_SOURCE_DIR}/resources/images/brand/app-icon-${size}.png
            DESTINATION share/icons/hicolor/${size}x${size}/apps RENAME ${id}.png)
endforeach()

# The prefix may be chosen as late as the installation.
install(CODE "
    set(program \"\${CMAKE_INSTALL_PREFIX}/${home}/ombrivantel-app\")
    configure_file(\"${CMAKE_CURRENT_LIST_DIR}/${id}.desktop.in\" \"${CMAKE_CURRENT_BINARY_DIR}/${id}.desktop\" @ONLY)
")
install(FILES ${CMAKE_CURRENT_BINARY_DIR}/${id}.desktop DESTINATION share/applications)
