#include <cstdio>

int main() {
  std::puts("Duskhaul");
  return 0;
}
