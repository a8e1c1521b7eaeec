# What belongs to an installed game beside its program. SOURCE and BUILD are the folders of sources and of the build.
set(share "$ENV{DESTDIR}${CMAKE_INSTALL_PREFIX}/share")
set(pack "${BUILD}/../pack")
execute_process(COMMAND "${BUILD}/packer" content "${pack}" WORKING_DIRECTORY "${SOURCE}" COMMAND_ERROR_IS_FATAL ANY)
file(INSTALL "${pack}/" DESTINATION "${share}/games/rovanti" PATTERN .packed EXCLUDE)
file(INSTALL "${pack}/Settings/Icon.png" DESTINATION "${share}/icons/hicolor/256x256/apps" RENAME rovanti.png)
# Not every desktop can read quotes, so they are there only for whoever needs them.
set(program "${CMAKE_INSTALL_PREFIX}/bin/rovanti")
if(program MATCHES " ")
    set(program "\"${program}\"")
endif()
file(WRITE "${share}/applications/rovanti.desktop" "[Desktop Entry]
Type=Application
Name=Rovanti
GenericName=Puzzle game
Comment=Clear the board and furnish a home
Exec=${program} %u
Icon=rovanti
Categories=Game;LogicGame;
MimeType=x-scheme-handler/rovanti;
StartupWMClass=rovanti
")

# Desktops look up the kinds of links in a list of their own.
find_program(list update-desktop-database)
if(list AND "$ENV{DESTDIR}" STREQUAL "")
    execute_process(COMMAND "${list}" "${share}/applications")
endif()
