#pragma once

// For every test that posts: whatever was booked, settled or taken back, each running balance is the sum of its
// party's booked items, and these add up in themselves.
void expectBooksAgree();
// After a test has written items by hand.
void balanceBooks();
