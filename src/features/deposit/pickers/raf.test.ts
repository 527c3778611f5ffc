test('raf', async () => {
  const f = jest.fn();
  const id = requestAnimationFrame(f);
  cancelAnimationFrame(id);
  await new Promise((r) => setTimeout(r, 100));
  expect(f).not.toHaveBeenCalled();
});
