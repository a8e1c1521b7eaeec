/*
 * Threads draw piece numbers from one shared counter until none is left. The jthreads join on
 * leaving the function, before the counter they use is destroyed.
 */
#include "Threads.h"

#include <unistd.h>

#include <atomic>
#include <iostream>
#include <thread>
#include <vector>

void OnAllCores(int pieces, const std::function<void(int)>& work) {
    if (nice(10) < 0) std::cerr << "This may slow down the machine\n";
    std::atomic<int> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
        threads.emplace_back([&] {
            for (int piece; (piece = next++) < pieces;) work(piece);
        });
}
