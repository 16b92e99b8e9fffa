#pragma once

/// Marks what `libcq.so` exports; everything else stays hidden.
#define CQ_API __attribute__((visibility("default")))
