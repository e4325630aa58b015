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
This installation changes the backend's data. As they were, they are kept in
    ${copy}
If you have changed something there, bring it into the sources, as docs/hosting.md says, and install again before the
backend restarts. It reads these files at its start, and with another Calendar the season would end for everybody.")
endif()
