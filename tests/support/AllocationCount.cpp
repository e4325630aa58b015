#include "tests/support/AllocationCount.h"

#include <cstdlib>
#include <new>

namespace
{
thread_local std::size_t g_Count = 0;
} // namespace

std::size_t AllocationCount()
{
	return g_Count;
}

#ifndef __SANITIZE_ADDRESS__

void* operator new(std::size_t inSize)
{
	++g_Count;
	void* memory = std::malloc(inSize > 0 ? inSize : 1);
	if (memory == nullptr)
	{
		throw std::bad_alloc();
	}
	return memory;
}

void operator delete(void* inMemory) noexcept
{
	std::free(inMemory);
}

void operator delete(void* inMemory, std::size_t) noexcept
{
	std::free(inMemory);
}

#endif
