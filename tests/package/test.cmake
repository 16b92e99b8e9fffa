# Installs the library from BUILD, then builds and runs a host that finds it there.
set(place ${BUILD}/package)
file(REMOVE_RECURSE ${place})

macro(run)
    execute_process(COMMAND ${ARGV} COMMAND_ERROR_IS_FATAL ANY)
endmacro()

run(${CMAKE_COMMAND} --install ${BUILD} --prefix ${place}/installed)
run(${CMAKE_COMMAND} -S ${CMAKE_CURRENT_LIST_DIR} -B ${place}/host -G ${GENERATOR}
    -D CMAKE_PREFIX_PATH=${place}/installed)
run(${CMAKE_COMMAND} --build ${place}/host)
run(${place}/host/host)
file(GLOB_RECURSE names ${place}/host/*/names.cpp.o)
file(GLOB_RECURSE library ${place}/installed/*/libcq.so)
run(${CMAKE_CURRENT_LIST_DIR}/names.sh ${names} ${library})
