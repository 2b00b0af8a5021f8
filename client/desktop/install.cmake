# `cmake --install` makes an installation that can update itself, and puts its launcher into the desktop's menus.
# The component `programs` leaves out the menu entry. `scripts/release` makes an update from this component.
set(id com.ombrivantel.sc2-chat)
set(home lib/ombrivantel)
set(version_folder versions/${PROJECT_VERSION})
set(client ${version_folder}/ombrivantel-app)

# A new program is listed only here: releases sign, and updates check, every installed program.
set(programs_of_a_version ombrivantel-app ombrivantel-picture ombrivantel-sign-in)
set(programs_of_the_root ombrivantel_launcher ombrivantel-updater-agent)
add_custom_target(programs)
add_dependencies(programs ${programs_of_a_version} ${programs_of_the_root} ombrivantel-check-release)

# Adds code that runs during the installation, when values such as the prefix are known.
function(install_code code)
    string(CONFIGURE "${code}" code @ONLY)
    install(CODE "${code}" ${ARGN})
endfunction()

# The active version becomes the previous one, which the launcher starts if the new one fails.
install_code([[
    get_filename_component(prefix "${CMAKE_INSTALL_PREFIX}" ABSOLUTE)
    set(root "$ENV{DESTDIR}${prefix}/@home@")
    if(EXISTS "${root}/current.json")
        file(READ "${root}/current.json" manifest)
        foreach(member previous_executable executable)
            string(JSON found ERROR_VARIABLE unreadable GET "${manifest}" ${member})
            if(found AND EXISTS "${root}/${found}")
                cmake_path(GET found PARENT_PATH version)
                if(NOT found STREQUAL "@client@")
                    set(previous "${found}")
                endif()
            endif()
        endforeach()
    endif()
]] COMPONENT programs)

install(TARGETS ${programs_of_the_root} DESTINATION ${home} COMPONENT programs)
install(TARGETS ${programs_of_a_version} DESTINATION ${home}/${version_folder} COMPONENT programs)
install(DIRECTORY ${PROJECT_SOURCE_DIR}/resources DESTINATION ${home}/${version_folder} COMPONENT programs
        PATTERN art EXCLUDE PATTERN service-profile.conf EXCLUDE)

# Values that the user has edited in the service profile stay, as in an update. The new profile is prepared in
# `profile~`, since reinstalling a version would otherwise overwrite the edited profile. To find edited values, the
# update agent compares the profile with its unchanged copy, `service-profile.shipped`.
set(profile ${PROJECT_SOURCE_DIR}/resources/service-profile.conf)
install(FILES ${profile} DESTINATION ${home}/profile~ COMPONENT programs)
install(FILES ${profile} DESTINATION ${home}/profile~ RENAME service-profile.shipped COMPONENT programs)
install_code([[
    execute_process(COMMAND "${root}/ombrivantel-updater-agent" --keep-profile
                            "${root}/${version}/resources" "${root}/profile~"
                    COMMAND_ERROR_IS_FATAL ANY)
    string(REGEX REPLACE "([[*?])" "[\\1]" pattern "${root}/profile~/") # Escapes the glob characters of the path.
    file(GLOB files RELATIVE "${root}/profile~" "${pattern}*")
    foreach(file IN LISTS files)
        file(RENAME "${root}/profile~/${file}" "${root}/@version_folder@/resources/${file}")
    endforeach()
    file(REMOVE_RECURSE "${root}/profile~")
]] COMPONENT programs)

install_code([[
    set(manifest "{\"schema\":1,\"executable\":\"@client@\"}")
    if(previous)
        string(JSON manifest SET "${manifest}" previous_executable "\"${previous}\"")
    endif()
    file(WRITE "${root}/current.json~" "${manifest}")
    file(RENAME "${root}/current.json~" "${root}/current.json")
]] COMPONENT programs)

foreach(size 16 24 32 48 64 128 256)
    install(FILES ${PROJECT_SOURCE_DIR}/resources/images/brand/app-icon-${size}.png
            DESTINATION share/icons/hicolor/${size}x${size}/apps RENAME ${id}.png)
endforeach()
install_code([[
    get_filename_component(prefix "${CMAKE_INSTALL_PREFIX}" ABSOLUTE)
    set(program "${prefix}/@home@/Ombrivantel")
    configure_file("@CMAKE_CURRENT_LIST_DIR@/@id@.desktop.in"
                   "$ENV{DESTDIR}${prefix}/share/applications/@id@.desktop" @ONLY)
]])
