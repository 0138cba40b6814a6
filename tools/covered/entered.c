// Marks each line of code that a program enters, without a build of its own. Preloaded into it, this puts a breakpoint
// at each place that LINES names and takes it back when it is met. MARKS is shared by all programs that play at once.
#define _GNU_SOURCE
#include <fcntl.h>
#include <link.h>
#include <signal.h>
#include <stdint.h>
#include <stdlib.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

static const uint8_t breakpoint = 0xCC;
static const uint64_t* places;  // sorted, from where the program is loaded
static size_t count;
static uint8_t *covered, *marks, *start;

static int FindStart(struct dl_phdr_info* program, size_t size, void* data) {
  start = (uint8_t*)program->dlpi_addr;
  return 1;  // it comes first
}

static void* Map(const char* path, int flags, int protection, size_t* size) {
  const int file = open(path, flags, 0644);
  if (flags & O_CREAT) ftruncate(file, *size);
  struct stat status;
  fstat(file, &status);
  *size = status.st_size;
  return mmap(0, *size, protection, MAP_SHARED, file, 0);
}

static void Enter(int number, siginfo_t* info, void* context) {
  greg_t* next = &((ucontext_t*)context)->uc_mcontext.gregs[REG_RIP];
  uint8_t* at = (uint8_t*)*next - 1;
  size_t low = 0, high = count;
  while (low < high) {
    const size_t middle = (low + high) / 2;
    if (places[middle] < (uint64_t)(at - start)) low = middle + 1;
    else high = middle;
  }
  if (low == count || start + places[low] != at) abort();
  marks[low] = 1;
  *at = covered[low];
  *next = (greg_t)at;
}

__attribute__((constructor)) static void Begin(void) {
  dl_iterate_phdr(FindStart, 0);
  size_t size;
  places = Map(getenv("LINES"), O_RDONLY, PROT_READ, &size);
  count = size / sizeof *places;
  marks = Map(getenv("MARKS"), O_RDWR | O_CREAT, PROT_READ | PROT_WRITE, &(size_t){count});
  covered = malloc(count);
  const size_t page = 4096, first = places[0] & -page;
  mprotect(start + first, places[count - 1] + 1 - first, PROT_READ | PROT_WRITE | PROT_EXEC);
  const struct sigaction action = {.sa_sigaction = Enter, .sa_flags = SA_SIGINFO | SA_NODEFER};
  sigaction(SIGTRAP, &action, 0);
  for (size_t i = 0; i < count; ++i) {
    covered[i] = start[places[i]];
    if (!marks[i]) start[places[i]] = breakpoint;
  }
}
