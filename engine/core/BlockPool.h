#pragma once

#include <cstddef>

namespace engine
{

// Pool allocator for small objects that are created many times a second: a free list per size class. Main thread only.
class BlockPool
{
public:
	static void* Take(std::size_t inSize);
	static void Return(void* inBlock, std::size_t inSize);
};

// Standard allocator that uses the BlockPool, for `std::allocate_shared`.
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
