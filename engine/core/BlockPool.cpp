#include "engine/core/BlockPool.h"

#include <array>
#include <new>

namespace engine
{

namespace
{

constexpr std::size_t GRAIN = 64;
constexpr std::size_t SIZES = 32; // larger blocks are not pooled

// Pooled memory would hide use-after-free errors from the address sanitizer.
#ifdef __SANITIZE_ADDRESS__
constexpr bool IS_POOLING = false;
#else
constexpr bool IS_POOLING = true;
#endif

struct FreeBlock
{
	FreeBlock* Next;
};

// Free lists by size class, in grains.
std::array<FreeBlock*, SIZES> g_FreeBlocks{};

} // namespace

void* BlockPool::Take(std::size_t inSize)
{
	const std::size_t grains = (inSize + GRAIN - 1) / GRAIN;
	if (IS_POOLING && grains < SIZES && g_FreeBlocks[grains] != nullptr)
	{
		FreeBlock* block = g_FreeBlocks[grains];
		g_FreeBlocks[grains] = block->Next;
		return block;
	}
	return ::operator new(grains* GRAIN);
}

void BlockPool::Return(void* inBlock, std::size_t inSize)
{
	const std::size_t grains = (inSize + GRAIN - 1) / GRAIN;
	if (IS_POOLING && grains < SIZES)
	{
		g_FreeBlocks[grains] = new (inBlock) FreeBlock{g_FreeBlocks[grains]};
		return;
	}
	::operator delete(inBlock);
}

} // namespace engine
