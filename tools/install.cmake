# What belongs to an installed game beside its program. SOURCE and BUILD are the folders of sources and of the build.
get_filename_component(prefix "${CMAKE_INSTALL_PREFIX}" ABSOLUTE)
set(share "${prefix}/share")
set(pack "${BUILD}/../pack")
execute_process(COMMAND "${BUILD}/packer" content "${pack}" WORKING_DIRECTORY "${SOURCE}" COMMAND_ERROR_IS_FATAL ANY)
file(INSTALL "${pack}/" DESTINATION "${share}/games/rovanti" PATTERN .packed EXCLUDE)
file(INSTALL "${SOURCE}/NOTICES.txt" DESTINATION "${share}/doc/rovanti")
file(INSTALL "${pack}/Settings/Icon.png" DESTINATION "${share}/icons/hicolor/256x256/apps" RENAME rovanti.png)
# A few signs need quotes in a menu entry. Not every desktop can read those, so they are there only for whoever needs
# them. A "%" is written twice, but desktops look for the program before they read that, so "env" goes first.
set(program "${prefix}/bin/rovanti")
if(program MATCHES "[ \t\"'<>~|&;$*?#()`]")
    string(REGEX REPLACE "([\"$`])" "\\\\\\\\\\1" program "${program}")
    set(program "\"${program}\"")
endif()
if(program MATCHES "%")
    string(REPLACE "%" "%%" program "env ${program}")
endif()
configure_file("${SOURCE}/tools/rovanti.desktop" "${BUILD}/rovanti.desktop" @ONLY)
file(INSTALL "${BUILD}/rovanti.desktop" DESTINATION "${share}/applications")

# Desktops look up the kinds of links in a list of their own.
find_program(list update-desktop-database)
if(list AND "$ENV{DESTDIR}" STREQUAL "")
    execute_process(COMMAND "${list}" "${share}/applications")
endif()
