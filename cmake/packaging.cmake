include(GNUInstallDirs)
install(TARGETS torvic)
install(FILES packaging/torvic.desktop DESTINATION ${CMAKE_INSTALL_DATADIR}/applications)
install(FILES packaging/torvic.svg DESTINATION ${CMAKE_INSTALL_DATADIR}/icons/hicolor/scalable/apps)
install(FILES README.md packaging/copyright DESTINATION ${CMAKE_INSTALL_DOCDIR})
install(DIRECTORY docs DESTINATION ${CMAKE_INSTALL_DOCDIR})

# What the program runs or loads by name. The libraries that it links are found by dpkg-shlibdeps.
set(depends
    mariadb-server-core   # the private server, its installer and its upgrade
    mariadb-client-core   # which those two call
    qt6-qpa-plugins
    qt6-translations-l10n
    libqt6svg6            # the icons are SVG
    breeze-icon-theme
    fonts-liberation
    cups-client           # lp, for text sent raw to a printer
    ca-certificates
    xdg-utils)            # opens PDFs and addresses in the user's own programs
list(JOIN depends ", " CPACK_DEBIAN_PACKAGE_DEPENDS)
# Only for firms whose users connect to a shared folder at login.
set(CPACK_DEBIAN_PACKAGE_SUGGESTS "libglib2.0-bin, gvfs-backends")
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_VERSION ${TORVIC_VERSION})
string(REGEX MATCH "^(.+)-(.+)$" _ ${TORVIC_VERSION})
set(CPACK_DEBIAN_PACKAGE_VERSION ${CMAKE_MATCH_1})
set(CPACK_DEBIAN_PACKAGE_RELEASE ${CMAKE_MATCH_2})
set(CPACK_PACKAGE_CONTACT "Torvic Software Company <suporte@torvic.example>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "billing for small Brazilian firms")
set(CPACK_PACKAGE_DESCRIPTION "Clients, accounts receivable and payable, bank slips, CNAB files, a collection
desk, reports and backup. The data stay in the user's own folder, under a
private database server, and removing the package leaves them there.")
set(CPACK_DEBIAN_PACKAGE_SECTION misc)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_STRIP_FILES ON)

# Debian wants these two compressed, and without the time at which that was done.
configure_file(packaging/changelog.in packaging/changelog @ONLY)
find_program(GZIP gzip REQUIRED)
foreach(pair "${PROJECT_BINARY_DIR}/packaging/changelog|changelog.Debian.gz|${CMAKE_INSTALL_DOCDIR}"
             "${PROJECT_SOURCE_DIR}/packaging/torvic.1|torvic.1.gz|${CMAKE_INSTALL_MANDIR}/man1")
  string(REPLACE "|" ";" pair ${pair})
  list(GET pair 0 text)
  list(GET pair 1 name)
  list(GET pair 2 destination)
  execute_process(COMMAND ${GZIP} -9nc ${text} OUTPUT_FILE ${PROJECT_BINARY_DIR}/packaging/${name} COMMAND_ERROR_IS_FATAL ANY)
  install(FILES ${PROJECT_BINARY_DIR}/packaging/${name} DESTINATION ${destination})
endforeach()
include(CPack)
