# cmake --install build: a program that runs without the checkout, with its entry in the desktop's menu.
# The libraries lie in lib, whatever the machine's custom, for they look for share/brennick beside their folder.

set_target_properties(brennick PROPERTIES INSTALL_RPATH $ORIGIN/../lib)
set_target_properties(tabrix PROPERTIES INSTALL_RPATH $ORIGIN)
install(TARGETS brennick tabrix brennickhost RUNTIME DESTINATION bin LIBRARY DESTINATION lib)
install(DIRECTORY res/ DESTINATION share/brennick/forms)
install(DIRECTORY host/screen/hostresources/ DESTINATION share/brennick/host
        PATTERN *.cpp EXCLUDE PATTERN *.h EXCLUDE PATTERN CMakeLists.txt EXCLUDE)
install(FILES app/brennick.desktop DESTINATION share/applications)
install(FILES host/screen/hostresources/pictures/brennick.png DESTINATION share/icons/hicolor/128x128/apps)
install(DIRECTORY docs examples DESTINATION share/doc/brennick
        PATTERN architecture.md EXCLUDE)  # it leads through the code, which is not there
