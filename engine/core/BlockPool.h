#pragma once

#include <cstddef>

namespace engine
{

// Memory for small things that come and go many times a second: a block that is given back serves the next one of its
// size. For the main thread alone.
class BlockPool
{
public:
	static void* Take(std::size_t inSize);
	static void Return(void* inBlock, std::size_t inSize);
};

// For `std::allocate_shared`.
template <class T>
struct BlockAllocator
{
	using value_type = T;

	BlockAllocator() = default;
	template <class U>
	BlockAllocator(const BlockAllocator<U>&)
	{
	}

	T* allocate(std::size_t inCount) { return static_cast<T*>(BlockPool::Take(inCount * sizeof(T))); }
	void deallocate(T* inBlock, std::size_t inCount) { BlockPool::Return(inBlock, inCount * sizeof(T)); }

	template <class U>
	bool operator==(const BlockAllocator<U>&) const
	{
		return true;
	}
};

} // namespace engine
