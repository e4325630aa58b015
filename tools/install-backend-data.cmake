# Installs data/Backend. Hosts edit these files, so if an installation would change them, it first backs up the old
# folder and prints a message. Must be the last installation step: otherwise 3,000 lines about other files would bury
# the message.
set(new ${CMAKE_CURRENT_LIST_DIR}/../data/Backend)
set(folder $ENV{DESTDIR}${CMAKE_INSTALL_PREFIX})
set(old ${folder}/data/Backend)

set(copy "")
file(GLOB_RECURSE files RELATIVE ${new} ${new}/*)
foreach(file ${files})
  execute_process(COMMAND ${CMAKE_COMMAND} -E compare_files ${new}/${file} ${old}/${file}
    RESULT_VARIABLE differs OUTPUT_QUIET ERROR_QUIET)
  if(differs AND EXISTS ${old} AND NOT copy)
    string(TIMESTAMP day %Y-%m-%d)
    set(copy ${folder}/Backend-${day})
    set(number 1)
    while(EXISTS ${copy})
      math(EXPR number "${number} + 1")
      set(copy ${folder}/Backend-${day}-${number})
    endwhile()
    # Unlike file(COPY), this follows symbolic links.
    execute_process(COMMAND ${CMAKE_COMMAND} -E copy_directory ${old} ${copy} COMMAND_ERROR_IS_FATAL ANY)
  endif()
endforeach()

file(INSTALL ${new} DESTINATION ${CMAKE_INSTALL_PREFIX}/data)
if(copy)
  message(NOTICE "
This installation changes the backend's data. A backup of the old files is in
    ${copy}
If you have edited files there, merge your changes into the sources, as docs/hosting.md describes, and install again before
you restart the backend. It reads these files when it starts, and a different Calendar would end the season for all players.")
endif()
