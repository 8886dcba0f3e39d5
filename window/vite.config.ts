import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

// Relative addresses: the page is served below a path that is made anew at each start.
export default defineConfig({
  base: './',
  plugins: [react()],
  build: { outDir: '../dist/window', emptyOutDir: true, chunkSizeWarningLimit: 2000 },
})
