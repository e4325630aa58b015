# Installs data/Backend, which hosts change by hand: before an installation writes over anything there, it copies the
# old folder aside and says so. The last step, or nobody would find its words among those on 3,000 other files.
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
    # Unlike file(COPY), this follows links.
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
